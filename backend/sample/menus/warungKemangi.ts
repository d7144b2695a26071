import type { Menu } from './menu'

/** An Indonesian restaurant; prices in rupiah. */
export const warungKemangi: Menu = {
  options: {
    spice: {
      name: 'Tingkat Pedas', choose: [1, 1],
      options: [['Tidak Pedas', 0], ['Sedang', 0], ['Pedas', 0], ['Extra Pedas', 0]],
    },
    part: { name: 'Potongan', choose: [1, 1], options: [['Paha', 0], ['Dada', 2000]] },
    sambal: {
      name: 'Sambal', choose: [1, 2],
      options: [['Sambal Terasi', 0], ['Sambal Matah', 3000], ['Sambal Ijo', 0], ['Sambal Bawang', 0]],
    },
    grillSambal: { name: 'Sambal Bakaran', choose: [1, 1], options: [['Sambal Kecap', 0], ['Sambal Plecing', 3000]] },
    temperature: { name: 'Panas atau Dingin', choose: [1, 1], options: [['Panas', 0], ['Es', 2000]] },
    sweetness: { name: 'Gula', choose: [0, 1], options: [['Kurang Manis', 0], ['Tanpa Gula', 0]] },
  },
  addOns: {
    egg: ['Telur Ceplok', 6000, 2],
    rice: ['Nasi Tambah', 7000, 4],
    tempeh: ['Tempe Goreng', 8000, 2],
    tofu: ['Tahu Goreng', 8000, 2],
    crackers: ['Kerupuk', 4000, 3],
    peanut: ['Bumbu Kacang', 5000, 1],
    iceCream: ['Es Krim Kelapa', 10000, 2],
  },
  sections: [
    {
      category: 'Nasi', name: 'Nasi Goreng', counter: 'kitchen', picture: 'rice',
      minutes: 12, options: ['spice'], addOns: ['egg', 'crackers', 'tempeh'],
      dishes: [
        ['N01', 'Nasi Goreng Kampung', 38000],
        ['N02', 'Nasi Goreng Kambing', 58000],
        ['N03', 'Nasi Goreng Seafood', 55000],
        ['N04', 'Nasi Goreng Pete', 45000],
      ],
    },
    {
      category: 'Nasi', name: 'Nasi Komplit', counter: 'kitchen', picture: 'rice',
      minutes: 12, addOns: ['rice', 'egg', 'tempeh', 'tofu'],
      dishes: [
        ['N11', 'Nasi Campur Bali', 52000, { options: ['sambal'] }],
        ['N12', 'Nasi Timbel Komplit', 55000, { options: ['sambal'] }],
        ['N13', 'Nasi Rawon', 54000],
        ['N14', 'Nasi Putih', 8000, { minutes: 1, addOns: [] }],
      ],
    },
    {
      category: 'Mie & Kuah', name: 'Mie', counter: 'kitchen', picture: 'noodles',
      minutes: 10, options: ['spice'], addOns: ['egg', 'crackers'],
      dishes: [
        ['M01', 'Mie Goreng Jawa', 38000],
        ['M02', 'Mie Godog', 38000],
        ['M03', 'Kwetiau Siram Sapi', 52000],
        ['M04', 'Bihun Goreng Ayam', 38000],
      ],
    },
    {
      category: 'Mie & Kuah', name: 'Soto & Sop', counter: 'kitchen', picture: 'noodles',
      minutes: 10, addOns: ['rice', 'crackers'],
      dishes: [
        ['K01', 'Soto Ayam Lamongan', 36000],
        ['K02', 'Soto Betawi', 52000],
        ['K03', 'Sop Buntut', 88000],
        ['K04', 'Bakso Sapi', 35000, { soldOut: true }],
      ],
    },
    {
      category: 'Ayam & Bebek', name: 'Ayam & Bebek', counter: 'kitchen', picture: 'chicken',
      minutes: 15, options: ['part', 'sambal'], addOns: ['rice', 'tempeh', 'tofu'],
      dishes: [
        ['A01', 'Ayam Goreng Kremes', 42000],
        ['A02', 'Ayam Penyet', 42000],
        ['A03', 'Ayam Betutu', 62000],
        ['A04', 'Bebek Goreng Madura', 65000],
      ],
    },
    {
      category: 'Bakaran', name: 'Sate', counter: 'grill', picture: 'satay',
      minutes: 12, addOns: ['peanut', 'rice'],
      dishes: [
        ['B01', 'Sate Ayam Madura (10)', 45000],
        ['B02', 'Sate Kambing (10)', 68000],
        ['B03', 'Sate Lilit Bali (6)', 52000],
      ],
    },
    {
      category: 'Bakaran', name: 'Ikan & Ayam Bakar', counter: 'grill', picture: 'satay',
      minutes: 22, options: ['grillSambal'], addOns: ['rice'],
      dishes: [
        ['B11', 'Ayam Bakar Taliwang', 58000],
        ['B12', 'Iga Bakar Madu', 98000],
        ['B13', 'Gurame Bakar', 14500, { grams: 100, options: [], addOns: [] }],
        ['B14', 'Udang Bakar Jimbaran', 28500, { grams: 100, options: [], addOns: [] }],
        ['B15', 'Ikan Segar Hari Ini', 0, { openPrice: true, options: [], addOns: [] }],
      ],
    },
    {
      category: 'Sayur & Lauk', name: 'Sayur & Lauk', counter: 'kitchen', picture: 'vegetables', minutes: 8,
      dishes: [
        ['S01', 'Gado-Gado', 35000, { options: ['spice'] }],
        ['S02', 'Karedok', 32000, { options: ['spice'] }],
        ['S03', 'Tumis Kangkung Terasi', 28000],
        ['S04', 'Sayur Asem', 22000],
        ['S05', 'Tempe Mendoan (5)', 25000],
        ['S06', 'Perkedel Kentang (3)', 21000],
      ],
    },
    {
      category: 'Paket', name: 'Paket', counter: 'kitchen', picture: 'sets', minutes: 18,
      dishes: [
        ['C01', 'Paket Makan Siang', 48000, { combo: [['A02', 1], ['N14', 1], ['D01', 1]] }],
        ['C02', 'Paket Keluarga (4)', 285000, { combo: [['A01', 4], ['S03', 1], ['S05', 1], ['N14', 4], ['D01', 4]] }],
      ],
    },
    {
      category: 'Minuman', name: 'Minuman', counter: 'bar', picture: 'drinks', minutes: 3,
      dishes: [
        ['D01', 'Teh Manis', 10000, { options: ['temperature', 'sweetness'] }],
        ['D02', 'Kopi Tubruk', 16000],
        ['D03', 'Kopi Susu Gula Aren', 26000, { options: ['temperature', 'sweetness'] }],
        ['D04', 'Es Kelapa Muda', 28000],
        ['D05', 'Es Jeruk Peras', 22000, { options: ['sweetness'] }],
        ['D06', 'Wedang Jahe', 20000],
        ['D07', 'Jus Alpukat', 30000, { options: ['sweetness'] }],
        ['D08', 'Air Mineral', 9000],
      ],
    },
    {
      category: 'Penutup', name: 'Penutup', counter: 'desserts', picture: 'desserts',
      minutes: 5, addOns: ['iceCream'],
      dishes: [
        ['P01', 'Es Campur', 28000],
        ['P02', 'Es Teler', 32000],
        ['P03', 'Pisang Goreng Keju', 28000],
        ['P04', 'Klepon (6)', 20000, { addOns: [] }],
      ],
    },
  ],
}
