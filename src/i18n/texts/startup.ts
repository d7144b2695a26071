export const startupTexts = {
  openAlready: ['The app is open already', 'Aplikasi sudah terbuka'],
  openAlreadyHint: [
    'Go on in the other window. When you close it, this one takes over.',
    'Lanjutkan di jendela yang lain. Jika jendela itu ditutup, jendela ini akan mengambil alih.',
  ],
  tapToStartAgain: ['Tap to start again', 'Ketuk untuk memulai lagi'],
  notReadyYet: ['This part of the app is not ready yet', 'Bagian aplikasi ini belum siap'],
} as const
