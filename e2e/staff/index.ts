// What staff do on the screens, in their own words. Nothing here knows the test runner: benchmarks play with it too.
export * from './desk'
export * from './drawer'
export * from './notices'
export * from './ordering'
export * from './paying'
export * from './screen'
export * from './signIn'
