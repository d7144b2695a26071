/*
 * Encodes a text as a QR code and draws it as a single SVG path, with a pale icon when there is no
 * text or it cannot be encoded.
 */
import QRCode from 'qrcode'
import { useMemo } from 'react'
import { View } from 'react-native'
import { Colors } from '../../common/theme'
import { string } from '../../i18n'
import { reportFailure } from '../../platform/reportFailure'
import { Icon } from '../../ui'

/** A text as a QR code. Without one a pale sign keeps its place, which nobody would try to scan. */
export function QRCodeView({ qrCodeValue, size }: { qrCodeValue: string | null; size: number }) {
  const code = useMemo(() => (qrCodeValue ? drawingOf(qrCodeValue) : null), [qrCodeValue])
  if (!code) {
    // Padding and icon add up to the size of a real code, so nothing jumps when one arrives: for
    // 360 that is 90 + 180 + 90.
    return (
      <View style={{ padding: size / 4 }}>
        <Icon name="qr" size={size / 2} color={Colors.lineStrong} />
      </View>
    )
  }
  return (
    <svg role="img" aria-label={string('qrCode')} viewBox={code.viewBox} width={size} height={size}>
      <path d={code.path} shapeRendering="crispEdges" />
    </svg>
  )
}

function drawingOf(text: string) {
  try {
    const { size, data } = QRCode.create(text, { errorCorrectionLevel: 'M' }).modules
    // The modules lie row by row in one flat array. With a size of 21, a dark module at 45 is
    // column 3 of row 2 and becomes "M3 2h1v1h-1z".
    const squares = Array.from(data, (isDark, at) => (isDark ? `M${at % size} ${Math.floor(at / size)}h1v1h-1z` : ''))
    return { viewBox: `0 0 ${size} ${size}`, path: squares.join('') }
  } catch (error) {
    reportFailure('The text does not fit into a QR code', error)
    return null
  }
}
