/** What the app says around the back-office page: connection, new orders, requests, files. */
export const webhostTexts = {
  backOnline: ['You are now back online.', 'Anda sekarang kembali online.'],
  currentlyOffline: ['You are currently offline.', 'Anda sedang offline.'],
  newOrderCreated: ['New Order Received', 'Pesanan Baru Diterima'],
  numberNotAvailable: ['Number is not available', 'Nomor tidak tersedia'],
  openingFile: ['Opening file...', 'Membuka file...'],
  orderUpdated: ['Order has been updated', 'Pesanan telah diperbarui'],
  paymentNotification: ['New payment request on table no', 'Permintaan Bayar baru di meja no'],
  sessionExpire: ['Your session expired, please relogin!', 'Sesi Anda berakhir, silakan masuk kembali!'],
  tblServiceNotification: ['New Service request on Table No', 'Permintaan Layanan Baru di Meja No'],
  backOffice: ['Back office', 'Back office'],
  checkInternetAndTryAgain: [
    'Please check your internet connection & try again',
    'Mohon periksa koneksi internet Anda & coba lagi',
  ],
  downloadFailed: ['The file could not be downloaded', 'File tidak dapat diunduh'],
  tapToAllowSound: ['Tap anywhere to turn on order sounds', 'Ketuk layar untuk menyalakan suara pesanan'],
  incorrectURL: ['Incorrect URL', 'URL Salah'],
} as const
