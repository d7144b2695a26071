/**
 * Runs first in every back-office page and gives it what a native web view would: a channel to the app. Its other end
 * is src/platform/pageFrame.ts.
 */
;(() => {
  if (window === top) return
  const { app, status } = document.currentScript.dataset
  const tell = (kind, details) => top.postMessage({ kind, ...details }, app)

  let toldAt = -Infinity
  for (const sign of ['pointerdown', 'pointerup', 'touchmove', 'wheel', 'keydown']) {
    const tellActivity = ({ isTrusted, timeStamp }) => {
      // The end of a tap is what lets the app play sounds.
      if (!isTrusted || (sign !== 'pointerup' && timeStamp - toldAt < 500)) return
      toldAt = timeStamp
      tell('activity')
    }
    addEventListener(sign, tellActivity, { capture: true, passive: true })
  }

  // A question holds up the page and all that it tells its window, but not a line of its own: the app must not take a
  // page that waits for an answer for one that hangs.
  const { port1: line, port2: otherEnd } = new MessageChannel()
  top.postMessage({ kind: 'line' }, app, [otherEnd])
  const waits = (isAsking) => line.postMessage(isAsking)
  for (const question of ['alert', 'confirm', 'prompt', 'print']) {
    const ask = window[question].bind(window)
    window[question] = (...words) => {
      waits(true)
      const answer = ask(...words)
      waits(false)
      return answer
    }
  }
  // The browser asks by itself whether to leave a page with unsaved work; what is due meanwhile runs when it stays.
  addEventListener('beforeunload', () => (waits(true), setTimeout(waits, 0, false)))

  // A frame within the page only tells that somebody works in it, or waits there.
  if (parent !== top) return

  // The name under which the pages look for their app.
  window.ReactNativeWebView = { postMessage: (text) => tell('message', { text: String(text) }) }

  // A frame shares the window's history: Back would go through a hidden page's steps before it reached the app.
  // So the page adds no entries there, and the app keeps its trail.
  const documentId = crypto.randomUUID()
  const replaceState = history.replaceState.bind(history)
  const here = () => ({ url: location.href, state: history.state, documentId })
  const tellAddress = () => tell('address', { url: location.href })
  history.replaceState = (...place) => (replaceState(...place), tellAddress())
  history.pushState = (...place) => (tell('leaving', { place: here() }), history.replaceState(...place))
  history.back = () => tell('back')
  history.go = (steps = 0) => (steps < 0 ? history.back() : steps === 0 && location.reload())
  window.navigation?.addEventListener('navigate', (event) => {
    const { navigationType, cancelable, formData, downloadRequest, destination } = event
    if (navigationType !== 'push' || !cancelable || formData || downloadRequest !== null) return
    event.preventDefault()
    tell('leaving', { place: here() })
    setTimeout(() => location.replace(destination.url))
  })
  addEventListener('hashchange', tellAddress)

  const orders = {
    post: ({ record }) => postMessage(record, origin),
    pulse: () => tell('pulse'),
    forget: () => (localStorage.clear(), sessionStorage.clear()),
    return({ place }) {
      if (place.documentId !== documentId) return location.replace(place.url)
      history.replaceState(place.state, '', place.url)
      dispatchEvent(new PopStateEvent('popstate', { state: place.state }))
    },
  }
  addEventListener('message', (event) => {
    if (event.source !== parent || event.origin !== app) return
    event.stopImmediatePropagation()
    orders[event.data.kind](event.data)
  })

  tellAddress()
  addEventListener('load', () => tell('loaded', { status: Number(status) }))
})()
