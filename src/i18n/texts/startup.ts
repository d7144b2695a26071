export const startupTexts = {
  openAlready: ['The app is open already', 'Aplikasi sudah terbuka'],
  openAlreadyHint: [
    'Go on in the other window. When you close it, this one takes over.',
    'Lanjutkan di jendela yang lain. Jika jendela itu ditutup, jendela ini akan mengambil alih.',
  ],
  tapToStartAgain: ['Tap to start again', 'Ketuk untuk memulai lagi'],
  showPassword: ['Show password', 'Tampilkan kata sandi'],
  fetchingNeedsNetwork: [
    "This device is new here: it needs the network once, to fetch your restaurant's data.",
    'Perangkat ini masih baru: jaringan diperlukan satu kali untuk mengambil data restoran Anda.',
  ],
  deviceLoggedOut: ['This device is logged out', 'Perangkat ini telah keluar'],
  deviceLoggedOutHint: [
    'You can go on working, but new orders and payments stay on this device until you log in again.',
    'Anda dapat terus bekerja, tetapi pesanan dan pembayaran baru tetap di perangkat ini sampai Anda masuk lagi.',
  ],
  deviceFull: ["This device can't store any more", 'Penyimpanan perangkat ini penuh'],
  deviceFullHint: [
    'New orders may be lost when the app closes. Keep it open and connected, and free some space on the device.',
    'Pesanan baru bisa hilang saat aplikasi ditutup. Biarkan aplikasi terbuka dan terhubung, lalu kosongkan ruang penyimpanan.',
  ],
  recordsLost: ['The server has lost records', 'Server kehilangan catatan'],
  recordsLostHint: [
    'An older back-up was put back. Ask the kitchen whether it has all active orders, as some may not have been printed. Guests who were paying by card or code may have paid. Orders and cash come back from the devices, but prices, PINs and all else of the back office are as they were then. Records to check there, changed or gone: %{records}.',
    'Cadangan lama telah dipulihkan. Tanyakan ke dapur apakah semua pesanan aktif sudah diterima, karena sebagian mungkin belum tercetak. Pelanggan yang sedang membayar dengan kartu atau kode mungkin sudah membayar. Pesanan dan kas kembali dari perangkat, tetapi harga, PIN, dan data back office lainnya kembali seperti saat itu. Catatan yang perlu diperiksa di sana, berubah atau hilang: %{records}.',
  ],
} as const
