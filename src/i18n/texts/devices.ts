/** The pages on which devices are paired and removed. They come from the device host, not from the app. */
export const devicesTexts = {
  tabletsAndPhones: ['Tablets and phones', 'Tablet dan ponsel'],
  scanToPair: ['Scan this with the new device, or open', 'Pindai ini dengan perangkat baru, atau buka'],
  pairingCode: ['Pairing code', 'Kode penyandingan'],
  pairingCodeHint: ['It works once, within ten minutes.', 'Berlaku satu kali, dalam sepuluh menit.'],
  networkIsOff: [
    "CorvanaPartner answers this machine only. To use it on the restaurant's tablets and phones, start it with the setting <code>network</code> set to <code>on</code>.",
    'CorvanaPartner hanya melayani komputer ini. Untuk memakainya di tablet dan ponsel restoran, mulai dengan setelan <code>network</code> bernilai <code>on</code>.',
  ],
  paired: ['Paired', 'Sudah disandingkan'],
  thisDevice: ['(this one)', '(yang ini)'],
  hereNow: ['Here now', 'Sedang terhubung'],
  lastHere: ['Last here', 'Terakhir terhubung'],
  pairedAt: ['paired', 'disandingkan'],
  remove: ['Remove', 'Hapus'],
  pairThisDevice: ['Pair this device', 'Sandingkan perangkat ini'],
  pair: ['Pair', 'Sandingkan'],
  typeCode: [
    'Type the code that the counter shows under "Tablets and phones".',
    'Ketik kode yang ditampilkan komputer kasir di "Tablet dan ponsel".',
  ],
  newBrowser: [
    'This browser is new to CorvanaPartner. Open the address that its start printed (it ends in <code>?key=…</code>): that lets the browsers of this machine in. From then on <a href="/devices">Tablets and phones</a> shows the code for new devices.',
    'Browser ini baru bagi CorvanaPartner. Buka alamat yang dicetak saat program dimulai (berakhiran <code>?key=…</code>): dengan itu browser di komputer ini diizinkan masuk. Setelah itu <a href="/devices">Tablet dan ponsel</a> menampilkan kode untuk perangkat baru.',
  ],
  codeAtHand: ['If you have such a code, type it here.', 'Jika Anda punya kode itu, ketik di sini.'],
  wrongCode: ['This code is wrong or no longer valid.', 'Kode ini salah atau tidak berlaku lagi.'],
  tooManyTries: ['Too many tries. Wait a minute.', 'Terlalu banyak percobaan. Tunggu satu menit.'],
} as const
