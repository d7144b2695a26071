import type { Menu } from './menu'

/** An Indonesian restaurant; prices in rupiah. */
export const warungKemangi: Menu = {
  options: {
    spice: {
      name: 'Tingkat Pedas', choose: [1, 1],
      options: [['Tidak Pedas', 0], ['Sedang', 0], ['Pedas', 0], ['Ekstra Pedas', 0]],
    },
    rice: {
      name: 'Pilihan Nasi', choose: [1, 1],
      options: [['Nasi Putih', 0], ['Nasi Uduk', 4000], ['Nasi Merah', 4000]],
    },
    part: { name: 'Potongan', choose: [1, 1], options: [['Paha', 0], ['Dada', 2000]] },
    sambal: {
      name: 'Sambal', choose: [1, 2],
      options: [['Sambal Terasi', 0], ['Sambal Matah', 3000], ['Sambal Ijo', 0], ['Sambal Bawang', 0]],
    },
    soto: { name: 'Isi Soto', choose: [1, 1], options: [['Daging', 0], ['Daging & Jeroan', 0]] },
    oxtail: { name: 'Buntut', choose: [1, 1], options: [['Rebus', 0], ['Goreng', 5000]] },
    cooking: {
      name: 'Cara Masak', choose: [1, 1],
      options: [['Goreng Kering', 0], ['Asam Manis', 10000], ['Saus Padang', 12000], ['Pesmol', 10000]],
    },
    sateSauce: { name: 'Bumbu Sate', choose: [1, 1], options: [['Bumbu Kacang', 0], ['Bumbu Kecap', 0]] },
    grillSambal: { name: 'Sambal Bakaran', choose: [1, 1], options: [['Sambal Kecap', 0], ['Sambal Plecing', 3000]] },
    eggKind: { name: 'Pilihan Telur', choose: [1, 1], options: [['Telur Ayam', 0], ['Telur Bebek', 5000]] },
    temperature: { name: 'Panas atau Es', choose: [1, 1], options: [['Panas', 0], ['Es', 2000]] },
    sweetness: { name: 'Gula', choose: [0, 1], options: [['Kurang Manis', 0], ['Tanpa Gula', 0]] },
  },
  addOns: {
    egg: ['Telur Ceplok', 6000, 2],
    rice: ['Nasi Tambah', 7000, 4],
    riceCake: ['Lontong', 6000, 3],
    tempeh: ['Tempe Goreng', 8000, 2],
    tofu: ['Tahu Goreng', 8000, 2],
    meatballs: ['Bakso (3)', 10000, 2],
    crackers: ['Kerupuk', 4000, 3],
    emping: ['Emping', 6000, 2],
    peanut: ['Bumbu Kacang', 5000, 1],
    iceCream: ['Es Krim Kelapa', 10000, 2],
    cheese: ['Keju Parut', 5000, 1],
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
        ['N05', 'Nasi Goreng Ikan Asin', 42000],
        ['N06', 'Nasi Goreng Gila', 44000],
      ],
    },
    {
      category: 'Nasi', name: 'Nasi Komplit', counter: 'kitchen', picture: 'rice',
      minutes: 12, addOns: ['egg', 'tempeh', 'tofu', 'crackers'],
      dishes: [
        ['N11', 'Nasi Uduk Betawi', 42000, { options: ['sambal'] }],
        ['N12', 'Nasi Campur Bali', 52000, { options: ['sambal'] }],
        ['N13', 'Nasi Timbel Komplit', 55000, { options: ['sambal'] }],
        ['N14', 'Nasi Empal Gepuk', 54000, { options: ['rice', 'sambal'] }],
        ['N15', 'Nasi Ayam Lengkuas', 48000, { options: ['rice', 'part', 'sambal'] }],
        ['N16', 'Nasi Rawon', 54000],
      ],
    },
    {
      category: 'Nasi', name: 'Nasi Saja', counter: 'kitchen', picture: 'rice', minutes: 1,
      dishes: [
        ['N21', 'Nasi Putih', 8000],
        ['N22', 'Nasi Uduk', 12000],
      ],
    },
    {
      category: 'Mie & Kuah', name: 'Mie', counter: 'kitchen', picture: 'noodles',
      minutes: 10, options: ['spice'], addOns: ['egg', 'meatballs', 'crackers'],
      dishes: [
        ['M01', 'Mie Goreng Jawa', 38000],
        ['M02', 'Mie Godog', 38000],
        ['M03', 'Mie Aceh Daging', 48000],
        ['M04', 'Mie Ayam Jamur', 35000, { options: [] }],
        ['M05', 'Kwetiau Siram Sapi', 52000],
        ['M06', 'Bihun Goreng Ayam', 38000],
      ],
    },
    {
      category: 'Mie & Kuah', name: 'Soto & Sop', counter: 'kitchen', picture: 'noodles',
      minutes: 10, addOns: ['rice', 'emping', 'crackers'],
      dishes: [
        ['K01', 'Soto Betawi', 52000, { options: ['soto'] }],
        ['K02', 'Soto Ayam Lamongan', 36000],
        ['K03', 'Soto Mie Bogor', 42000],
        ['K04', 'Sop Buntut', 88000, { options: ['oxtail'] }],
        ['K05', 'Tongseng Kambing', 65000, { options: ['spice'] }],
        ['K06', 'Bakso Sapi', 35000, { soldOut: true }],
      ],
    },
    {
      category: 'Ayam & Bebek', name: 'Ayam & Bebek', counter: 'kitchen', picture: 'chicken',
      minutes: 15, options: ['part', 'sambal'], addOns: ['rice', 'tempeh', 'tofu'],
      dishes: [
        ['A01', 'Ayam Goreng Kremes', 42000],
        ['A02', 'Ayam Penyet', 42000],
        ['A03', 'Ayam Geprek', 36000, { options: ['part', 'spice'] }],
        ['A04', 'Ayam Betutu', 62000],
        ['A05', 'Bebek Goreng Madura', 65000],
      ],
    },
    {
      category: 'Bakaran', name: 'Sate', counter: 'grill', picture: 'satay',
      minutes: 12, addOns: ['peanut', 'riceCake', 'rice'],
      dishes: [
        ['B01', 'Sate Ayam Madura (10)', 45000, { options: ['sateSauce'] }],
        ['B02', 'Sate Kambing (10)', 68000, { options: ['sateSauce'] }],
        ['B03', 'Sate Maranggi (10)', 65000],
        ['B04', 'Sate Padang (10)', 52000],
        ['B05', 'Sate Lilit Bali (6)', 52000],
      ],
    },
    {
      category: 'Bakaran', name: 'Ikan & Ayam Bakar', counter: 'grill', picture: 'satay',
      minutes: 22, options: ['grillSambal'], addOns: ['rice'],
      dishes: [
        ['B11', 'Ayam Bakar Taliwang', 58000],
        ['B12', 'Iga Bakar Madu', 98000],
        ['B13', 'Cumi Bakar', 68000],
        ['B14', 'Gurame Bakar', 14500, { grams: 100, options: [], addOns: [] }],
        ['B15', 'Udang Bakar Jimbaran', 28500, { grams: 100, options: [], addOns: [] }],
        ['B16', 'Ikan Segar Hari Ini', 0, { openPrice: true, options: [], addOns: [] }],
      ],
    },
    {
      category: 'Bakaran', name: 'Jajanan Bakar', counter: 'grill', picture: 'snacks', minutes: 10,
      dishes: [
        ['B21', 'Kerak Telor', 32000, { options: ['eggKind'] }],
        ['B22', 'Otak-Otak Bakar (5)', 30000],
        ['B23', 'Roti Bakar Cokelat Keju', 26000],
      ],
    },
    {
      category: 'Sayur & Lauk', name: 'Sayur & Lauk', counter: 'kitchen', picture: 'vegetables', minutes: 8,
      dishes: [
        ['S01', 'Gado-Gado', 35000, { options: ['spice'], addOns: ['riceCake', 'egg', 'emping'] }],
        ['S02', 'Ketoprak', 30000, { options: ['spice'], addOns: ['egg', 'crackers'] }],
        ['S03', 'Karedok', 32000, { options: ['spice'] }],
        ['S04', 'Tumis Kangkung Terasi', 28000],
        ['S05', 'Sayur Asem', 22000],
        ['S06', 'Semur Jengkol', 34000],
      ],
    },
    {
      category: 'Sayur & Lauk', name: 'Ikan & Seafood', counter: 'kitchen', picture: 'fish', minutes: 18,
      dishes: [
        ['L01', 'Pecel Lele', 34000, { options: ['sambal'], addOns: ['rice', 'tempeh', 'tofu'] }],
        ['L02', 'Gurame Seekor', 110000, { options: ['cooking'] }],
        ['L03', 'Udang Saus Padang', 78000, { options: ['spice'] }],
        ['L04', 'Cumi Goreng Tepung', 58000],
      ],
    },
    {
      category: 'Sayur & Lauk', name: 'Gorengan & Camilan', counter: 'kitchen', picture: 'snacks', minutes: 8,
      dishes: [
        ['R01', 'Tempe Mendoan (5)', 25000],
        ['R02', 'Perkedel Kentang (3)', 21000],
        ['R03', 'Bakwan Jagung (4)', 22000],
        ['R04', 'Tahu Isi (4)', 22000],
        ['R05', 'Cireng Bumbu Rujak (6)', 24000],
        ['R06', 'Siomay Bandung', 35000, { options: ['spice'] }],
      ],
    },
    {
      category: 'Paket', name: 'Paket', counter: 'kitchen', picture: 'sets', minutes: 18, awayDiscount: 5,
      dishes: [
        ['C01', 'Paket Makan Siang', 48000, { combo: [['A02', 1], ['N21', 1], ['D01', 1]] }],
        ['C02', 'Paket Ngopi Sore', 42000, { combo: [['D03', 1], ['R01', 1]] }],
        ['C03', 'Paket Sate Berdua', 135000, { combo: [['B01', 1], ['B02', 1], ['N21', 2], ['D01', 2]] }],
        ['C04', 'Paket Keluarga (4)', 265000, { combo: [['A01', 4], ['S04', 1], ['R01', 1], ['N21', 4], ['D01', 4]] }],
      ],
    },
    {
      category: 'Minuman', name: 'Teh, Kopi & Wedang', counter: 'bar', picture: 'coffee',
      minutes: 3, options: ['temperature', 'sweetness'],
      dishes: [
        ['D01', 'Teh Manis', 10000],
        ['D02', 'Kopi Tubruk', 16000, { options: ['sweetness'] }],
        ['D03', 'Kopi Susu Gula Aren', 26000],
        ['D04', 'Teh Tawar', 6000, { options: ['temperature'] }],
        ['D05', 'Wedang Jahe', 20000, { options: ['sweetness'] }],
        ['D06', 'Bir Pletok', 22000, { options: ['temperature'] }],
      ],
    },
    {
      category: 'Minuman', name: 'Es & Jus', counter: 'bar', picture: 'drinks', minutes: 3,
      dishes: [
        ['D11', 'Es Kelapa Muda', 28000],
        ['D12', 'Es Jeruk Peras', 22000, { options: ['sweetness'] }],
        ['D13', 'Es Timun Serut', 20000],
        ['D14', 'Es Cincau Hijau', 20000],
        ['D15', 'Jus Alpukat', 30000, { options: ['sweetness'] }],
        ['D16', 'Jus Mangga', 28000, { options: ['sweetness'] }],
        ['D17', 'Air Mineral', 9000],
      ],
    },
    {
      category: 'Penutup', name: 'Es & Kue', counter: 'desserts', picture: 'desserts',
      minutes: 5, addOns: ['iceCream'],
      dishes: [
        ['P01', 'Es Campur', 28000],
        ['P02', 'Es Teler', 32000],
        ['P03', 'Es Cendol', 24000],
        ['P04', 'Es Pisang Ijo', 28000],
        ['P05', 'Klepon (6)', 20000, { addOns: [] }],
      ],
    },
    {
      category: 'Penutup', name: 'Penutup Hangat', counter: 'kitchen', picture: 'desserts',
      minutes: 8, addOns: ['iceCream', 'cheese'],
      dishes: [
        ['P11', 'Pisang Goreng Keju', 28000],
        ['P12', 'Singkong Goreng', 22000],
      ],
    },
  ],
  openItems: [['X1', 'Jasa Potong Kue', 25000], ['X2', 'Kotak Hampers', 10000], ['X3', 'Sambal Botol', 35000]],
}
