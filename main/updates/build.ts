/** Where a package finds its updates. */
export interface Feed {
  /** The system that the package is made for, such as "linux-x64". */
  system: string
  /** The address of the folder that holds `<system>.json` and the packages. */
  feed: string
  /** Ed25519, SPKI in Base64. */
  publicKey: string
}

/** What a package's `build.json` holds. Without a feed and a key it never updates. */
export type Build = Pick<Feed, 'system'> & Partial<Feed>
