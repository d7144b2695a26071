import type { Menu } from './menu'

/** A Malaysian family restaurant; prices in ringgit. */
export const dapurPandan: Menu = {
  options: {
    spice: {
      name: 'Spice Level', choose: [1, 1],
      options: [['Tak Pedas', 0], ['Pedas Sikit', 0], ['Pedas', 0], ['Pedas Gila', 0]],
    },
    noodle: {
      name: 'Noodle', choose: [1, 1],
      options: [['Mee Kuning', 0], ['Bihun', 0], ['Kuey Teow', 0], ['Mee Campur', 0]],
    },
    cooking: {
      name: 'Cooking Style', choose: [1, 1],
      options: [['Stim Limau', 0], ['Tiga Rasa', 2], ['Sambal', 2], ['Masam Manis', 0]],
    },
    temperature: { name: 'Hot or Iced', choose: [1, 1], options: [['Panas', 0], ['Ais', 0.6]] },
    sweetness: {
      name: 'Sweetness', choose: [0, 1],
      options: [['Kurang Manis', 0], ['Tanpa Gula', 0], ['Lebih Manis', 0]],
    },
    sides: {
      name: 'Pick Two Sides', choose: [2, 2],
      options: [['Ulam', 0], ['Acar', 0], ['Sambal Petai', 1.5], ['Kangkung', 0], ['Telur Asin', 1]],
    },
  },
  addOns: {
    egg: ['Telur Mata', 2, 3],
    rice: ['Nasi Tambah', 2.5, 4],
    sambal: ['Extra Sambal', 1.5, 2],
    chicken: ['Ayam Goreng Berempah', 7.9, 2],
    prawns: ['Udang (3 pcs)', 6, 2],
    cockles: ['Kerang', 3.5, 1],
    satay: ['Kuah Kacang', 2, 2],
    ketupat: ['Ketupat', 2.5, 4],
    iceCream: ['Aiskrim Vanila', 3, 2],
    durian: ['Durian', 5, 1],
    cheese: ['Keju', 2.5, 1],
  },
  sections: [
    {
      category: 'Nasi', name: 'Nasi Lemak', counter: 'kitchen', picture: 'rice',
      minutes: 10, options: ['spice'], addOns: ['egg', 'sambal', 'chicken', 'rice'],
      dishes: [
        ['N01', 'Nasi Lemak Ayam Berempah', 16.9],
        ['N02', 'Nasi Lemak Rendang Daging', 18.9],
        ['N03', 'Nasi Lemak Sambal Sotong', 19.9],
        ['N04', 'Nasi Lemak Bungkus', 4.5, { minutes: 3, options: [], addOns: ['egg'] }],
      ],
    },
    {
      category: 'Nasi', name: 'Nasi Goreng', counter: 'kitchen', picture: 'rice',
      minutes: 12, options: ['spice'], addOns: ['egg', 'chicken', 'prawns'],
      dishes: [
        ['N11', 'Nasi Goreng Kampung', 13.9],
        ['N12', 'Nasi Goreng Pattaya', 14.9],
        ['N13', 'Nasi Goreng Ikan Masin', 14.9],
        ['N14', 'Nasi Goreng Seafood', 17.9],
        ['N15', 'Nasi Goreng Petai Udang', 18.9],
      ],
    },
    {
      category: 'Nasi', name: 'Nasi Istimewa', counter: 'kitchen', picture: 'rice',
      minutes: 15, addOns: ['egg', 'sambal'],
      dishes: [
        ['N21', 'Nasi Kerabu Ayam Percik', 19.9],
        ['N22', 'Nasi Ulam Ikan Kembung', 18.9],
        ['N23', 'Nasi Ayam Hainan', 13.9],
        ['N24', 'Nasi Campur Dapur Pandan', 17.9, { options: ['sides'] }],
        ['N25', 'Nasi Putih', 2.5, { minutes: 1, addOns: [] }],
      ],
    },
    {
      category: 'Mee & Laksa', name: 'Mee Goreng', counter: 'kitchen', picture: 'noodles',
      minutes: 12, options: ['spice'], addOns: ['egg', 'prawns', 'cockles'],
      dishes: [
        ['M01', 'Char Kuey Teow', 14.9],
        ['M02', 'Char Kuey Teow Telur Itik', 17.9],
        ['M03', 'Mee Goreng Mamak', 12.9, { options: ['spice', 'noodle'] }],
        ['M04', 'Hokkien Mee KL', 16.9],
        ['M05', 'Bihun Goreng Singapura', 13.9],
      ],
    },
    {
      category: 'Mee & Laksa', name: 'Mee Sup & Laksa', counter: 'kitchen', picture: 'noodles',
      minutes: 10, addOns: ['egg', 'prawns', 'cockles'],
      dishes: [
        ['M11', 'Asam Laksa Pulau Pinang', 13.9],
        ['M12', 'Curry Laksa', 14.9, { options: ['noodle'] }],
        ['M13', 'Mee Rebus Johor', 12.9],
        ['M14', 'Bihun Soto Ayam', 12.9],
        ['M15', 'Wantan Mee', 13.9, { soldOut: true }],
      ],
    },
    {
      category: 'Lauk-Pauk', name: 'Ayam & Daging', counter: 'kitchen', picture: 'meat', minutes: 18,
      dishes: [
        ['L01', 'Rendang Daging Tok', 29.9],
        ['L02', 'Ayam Masak Merah', 22.9],
        ['L03', 'Kari Ayam Kapitan', 23.9],
        ['L04', 'Daging Masak Hitam', 28.9],
        ['L05', 'Ayam Pongteh', 23.9],
      ],
    },
    {
      category: 'Lauk-Pauk', name: 'Ikan & Seafood', counter: 'kitchen', picture: 'fish', minutes: 22,
      dishes: [
        ['L11', 'Kari Kepala Ikan', 62],
        ['L12', 'Asam Pedas Ikan Pari', 34.9],
        ['L13', 'Sambal Udang Petai', 36.9],
        ['L14', 'Sotong Goreng Tepung', 26.9],
        ['L15', 'Kam Heong Lala', 27.9],
        ['L16', 'Siakap', 10, { grams: 100 }],
        ['L17', 'Ketam Nipah Cili', 15, { grams: 100 }],
        ['L18', 'Udang Galah', 19, { grams: 100 }],
        ['L19', 'Tangkapan Hari Ini', 0, { openPrice: true }],
        ['L20', 'Kerapu Seekor', 68, { options: ['cooking'] }],
      ],
    },
    {
      category: 'Lauk-Pauk', name: 'Sayur & Tauhu', counter: 'kitchen', picture: 'vegetables', minutes: 8,
      dishes: [
        ['S01', 'Kangkung Belacan', 13.9],
        ['S02', 'Kailan Ikan Masin', 15.9],
        ['S03', 'Pucuk Paku Masak Lemak', 15.9],
        ['S04', 'Terung Berlada', 13.9],
        ['S05', 'Tauhu Telur', 14.9],
        ['S06', 'Telur Dadar Kampung', 8.9],
      ],
    },
    {
      category: 'Bakar', name: 'Satay', counter: 'grill', picture: 'satay',
      minutes: 12, addOns: ['satay', 'ketupat'],
      dishes: [
        ['B01', 'Satay Ayam (6)', 13.8],
        ['B02', 'Satay Daging (6)', 15.6],
        ['B03', 'Satay Kambing (6)', 18.6],
        ['B04', 'Satay Campur (18)', 43.9],
      ],
    },
    {
      category: 'Bakar', name: 'Ikan & Ayam Bakar', counter: 'grill', picture: 'satay',
      minutes: 20, addOns: ['sambal', 'rice'],
      dishes: [
        ['B11', 'Ikan Pari Bakar', 32.9],
        ['B12', 'Sotong Bakar', 29.9],
        ['B13', 'Ayam Percik Kelantan', 21.9],
        ['B14', 'Kambing Bakar', 38.9],
      ],
    },
    {
      category: 'Roti & Kudapan', name: 'Roti', counter: 'grill', picture: 'bread',
      minutes: 6, addOns: ['egg', 'cheese'],
      dishes: [
        ['R01', 'Roti Canai', 2.5],
        ['R02', 'Roti Telur Bawang', 4.5],
        ['R03', 'Roti Pisang', 5.9],
        ['R04', 'Murtabak Ayam', 12.9],
        ['R05', 'Murtabak Daging', 14.9],
      ],
    },
    {
      category: 'Roti & Kudapan', name: 'Kudapan', counter: 'kitchen', picture: 'snacks', minutes: 7,
      dishes: [
        ['R11', 'Popiah Basah', 8.9],
        ['R12', 'Karipap Pusing (3)', 6.9],
        ['R13', 'Cucur Udang', 10.9],
        ['R14', 'Keropok Lekor', 8.9],
        ['R15', 'Rojak Buah', 11.9],
      ],
    },
    {
      category: 'Set Menu', name: 'Set', counter: 'kitchen', picture: 'sets', minutes: 20, awayDiscount: 5,
      dishes: [
        ['C01', 'Set Tengah Hari', 18.9, { combo: [['N01', 1], ['D01', 1]] }],
        ['C02', 'Set Satay Berdua', 33.9, { combo: [['B01', 2], ['D07', 2]] }],
        ['C03', 'Set Keluarga (4)', 99.9, { combo: [['L01', 1], ['L13', 1], ['S01', 1], ['N25', 4], ['D07', 4]] }],
      ],
    },
    {
      category: 'Minuman', name: 'Teh & Kopi', counter: 'bar', picture: 'coffee',
      minutes: 3, options: ['temperature', 'sweetness'],
      dishes: [
        ['D01', 'Teh Tarik', 3.9],
        ['D02', 'Teh O Limau', 3.9],
        ['D03', 'Kopi O Kampung', 3.5],
        ['D04', 'Kopi Susu', 4.2],
        ['D05', 'Milo', 4.9],
      ],
    },
    {
      category: 'Minuman', name: 'Minuman Sejuk', counter: 'bar', picture: 'drinks', minutes: 3,
      dishes: [
        ['D06', 'Milo Dinosaur', 7.9],
        ['D07', 'Sirap Bandung', 4.9],
        ['D08', 'Air Kelapa Muda', 8.9],
        ['D09', 'Limau Asam Boi', 5.9],
        ['D10', 'Jus Tembikai', 8.9, { options: ['sweetness'] }],
        ['D11', 'Jus Mangga', 9.9, { options: ['sweetness'] }],
        ['D12', 'Air Suam', 0.8],
      ],
    },
    {
      category: 'Pencuci Mulut', name: 'Pencuci Mulut', counter: 'desserts', picture: 'desserts',
      minutes: 5, addOns: ['iceCream', 'durian'],
      dishes: [
        ['P01', 'Cendol Gula Melaka', 7.9],
        ['P02', 'Ais Kacang', 8.9],
        ['P03', 'Pulut Mangga', 13.9],
        ['P04', 'Sago Gula Melaka', 7.9],
        ['P05', 'Pisang Goreng Cheese', 10.9],
        ['P06', 'Kuih Nyonya (5)', 9.9, { addOns: [] }],
      ],
    },
  ],
  openItems: [['X1', 'Potong Kek Sendiri', 15], ['X2', 'Nasi Tambah Separuh', 1.5], ['X3', 'Bekas Makanan Besar', 2]],
}
