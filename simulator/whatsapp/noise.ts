import {
  aesDecryptGCM,
  aesEncryptGCM,
  Curve,
  hkdf,
  NOISE_MODE,
  NOISE_WA_HEADER,
  proto,
  sha256,
  WA_CERT_DETAILS,
} from 'baileys'

const server = Curve.generateKeyPair()
const details = proto.CertChain.NoiseCertificate.Details.encode({ issuerSerial: 0, key: server.public }).finish()
const certificate = { details, signature: Curve.sign(server.private, details) }
const certificates = proto.CertChain.encode({ leaf: certificate, intermediate: certificate }).finish()
// The client takes this world's server for the real one.
WA_CERT_DETAILS.PUBLIC_KEY = Buffer.from(server.public)

const NOTHING = Buffer.alloc(0)

/** Encrypts or decrypts one direction of a line: every message has its number. */
export type Cipher = (message: Uint8Array) => Buffer

/** The server's side of the handshake that opens a line to WhatsApp. */
export function createHandshake() {
  const ephemeral = Curve.generateKeyPair()
  let hash: Buffer = Buffer.from(NOISE_MODE)
  let salt = hash
  let key = hash
  let count = 0

  const mixIn = (data: Uint8Array) => {
    hash = sha256(Buffer.concat([hash, data]))
  }

  function derive(secret: Uint8Array): [Buffer, Buffer] {
    const derived = Buffer.from(hkdf(secret, 64, { salt, info: '' }))
    return [derived.subarray(0, 32), derived.subarray(32)]
  }

  function agree(privateKey: Uint8Array, publicKey: Uint8Array): void {
    ;[salt, key] = derive(Curve.sharedKey(privateKey, publicKey))
    count = 0
  }

  function encrypt(data: Uint8Array): Buffer {
    const encrypted = aesEncryptGCM(data, key, numbered(count++), hash)
    mixIn(encrypted)
    return encrypted
  }

  function decrypt(data: Uint8Array): Buffer {
    const decrypted = aesDecryptGCM(data, key, numbered(count++), hash)
    mixIn(data)
    return decrypted
  }

  return {
    greet(hello: Uint8Array): Uint8Array {
      const { clientHello } = proto.HandshakeMessage.decode(hello)
      const client = clientHello!.ephemeral!
      for (const data of [NOISE_WA_HEADER, client, ephemeral.public]) mixIn(data)
      agree(ephemeral.private, client)
      const encryptedKey = encrypt(server.public)
      agree(server.private, client)
      const serverHello = { ephemeral: ephemeral.public, static: encryptedKey, payload: encrypt(certificates) }
      return proto.HandshakeMessage.encode({ serverHello }).finish()
    },

    /** What the client says about itself, and how both speak from now on. */
    finish(message: Uint8Array): { payload: proto.ClientPayload; decode: Cipher; encode: Cipher } {
      const { clientFinish } = proto.HandshakeMessage.decode(message)
      agree(ephemeral.private, decrypt(clientFinish!.static!))
      const payload = proto.ClientPayload.decode(decrypt(clientFinish!.payload!))
      const [fromClient, toClient] = derive(NOTHING)
      return { payload, decode: cipher(aesDecryptGCM, fromClient), encode: cipher(aesEncryptGCM, toClient) }
    },
  }
}

function cipher(change: typeof aesEncryptGCM, key: Buffer): Cipher {
  let count = 0
  return message => change(message, key, numbered(count++), NOTHING)
}

function numbered(count: number): Buffer {
  const vector = Buffer.alloc(12)
  vector.writeUInt32BE(count, 8)
  return vector
}
