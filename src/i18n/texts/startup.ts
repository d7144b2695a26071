export const startupTexts = {
  openAlready: ['The app is open already', 'Aplikasi sudah terbuka'],
  openAlreadyHint: [
    'Go on in the other window. When you close it, this one takes over.',
    'Lanjutkan di jendela yang lain. Jika jendela itu ditutup, jendela ini akan mengambil alih.',
  ],
  tapToStartAgain: ['Tap to start again', 'Ketuk untuk memulai lagi'],
  openOrders: ['Open Orders', 'Pesanan Terbuka'],
  staffOnDuty: ['Staff on Duty', 'Staf Bertugas'],
  connection: ['Connection', 'Koneksi'],
  online: ['Online', 'Online'],
  offline: ['Offline', 'Offline'],
  showPassword: ['Show password', 'Tampilkan kata sandi'],
  fetchingNeedsNetwork: [
    "This device is new here: it needs the network once, to fetch your restaurant's data.",
    'Perangkat ini masih baru: jaringan diperlukan satu kali untuk mengambil data restoran Anda.',
  ],
  notReadyYet: ['This part of the app is not ready yet', 'Bagian aplikasi ini belum siap'],
} as const
