/**
 * Encrypts the save for the disk, for backups and for the cloud. A package has 16 random bytes, the 16 bytes of the AES-256-GCM
 * tag, then the encrypted database file.
 */
import { createCipheriv, createDecipheriv, type DecipherGCM, randomBytes, scryptSync } from 'node:crypto';
import { closeSync, openSync, readFileSync, readSync, writeFileSync, writeSync } from 'node:fs';
import { replaceFileSync, writeFileAtomicSync } from '../writeFileAtomic.ts';

interface SaveCipherSettings {
  readonly passPhrase: string;
  readonly salt: string;
}

/** If these settings changed, no player's save, backup or cloud save could be read any more. */
export const cipherSettings: SaveCipherSettings = { passPhrase: 'WINGLOOM_SAVE_KEY_01', salt: 'wingloom_saves_v1' };

interface Unsealed {
  readonly content: Buffer;
  readonly isIntact: boolean;
}

export interface SaveCipher {
  encryptBuffer(plain: Uint8Array): Buffer;
  /** Throws when even a single bit of the package is wrong. */
  decryptBuffer(data: Uint8Array): Buffer;
  /** Decrypts even a damaged package, as far as possible. `about` is the package's name in log messages. */
  unseal(data: Uint8Array, about: string): Unsealed;
  encryptFile(srcPath: string, dstPath: string): void;
  /** Used only by tests. Writes nothing when the package can't be decrypted. */
  decryptFile(srcPath: string, dstPath: string): void;
}

const ivLength = 16;
const tagLength = 16;
const headLength = ivLength + tagLength;
const pieceLength = 1 << 20;
/** The first 16 bytes of every SQLite database. */
const saveStart = Buffer.from('SQLite format 3\0');

export const createSaveCipher = ({ passPhrase, salt }: SaveCipherSettings): SaveCipher => {
  let derived: Buffer | undefined;
  /** Deriving the key takes a while, so it is done only once, when the first package needs it. */
  const deriveKey = (): Buffer => {
    derived ??= scryptSync(passPhrase, salt, 32, { N: 16384, r: 8, p: 1 });
    return derived;
  };

  const encryptBuffer = (plain: Uint8Array): Buffer => {
    const iv = randomBytes(ivLength);
    const cipher = createCipheriv('aes-256-gcm', deriveKey(), iv, { authTagLength: tagLength });
    const encrypted = cipher.update(plain);
    const rest = cipher.final();
    return Buffer.concat([iv, cipher.getAuthTag(), encrypted, rest]);
  };

  const createDecipher = (iv: Uint8Array): DecipherGCM =>
    createDecipheriv('aes-256-gcm', deriveKey(), iv, { authTagLength: tagLength });

  const decryptBuffer = (data: Uint8Array): Buffer => {
    if (data.length < headLength) throw new Error(`Invalid encrypted buffer: too short (${data.length} bytes)`);
    const decipher = createDecipher(data.subarray(0, ivLength));
    decipher.setAuthTag(data.subarray(ivLength, headLength));
    const plain = decipher.update(data.subarray(headLength));
    // `final` throws when the tag is wrong. In that case, nothing is returned.
    return Buffer.concat([plain, decipher.final()]);
  };

  /**
   * A wrong byte in a package spoils only one byte of the database, unless it is among the first 16: then nothing can be read. So
   * if the start of the database can't be read, all values are tried for each of these 16 bytes.
   */
  const decryptDamaged = (data: Uint8Array): Buffer => {
    if (data.length < headLength) return Buffer.alloc(0);
    const iv = Buffer.from(data.subarray(0, ivLength));
    const start = data.subarray(headLength, headLength + saveStart.length);
    const isRight = (): boolean => createDecipher(iv).update(start).equals(saveStart);
    const findRight = (at: number): boolean => {
      const found = iv[at] ?? 0;
      for (let byte = 0; byte < 256; byte += 1) {
        iv[at] = byte;
        if (isRight()) return true;
      }
      iv[at] = found;
      return false;
    };
    if (!isRight()) [...iv.keys()].some(findRight);
    return createDecipher(iv).update(data.subarray(headLength));
  };

  const unseal = (data: Uint8Array, about: string): Unsealed => {
    try {
      return { content: decryptBuffer(data), isIntact: true };
    } catch (error) {
      console.error(`[crypto] decrypt failed for ${about}:`, error);
      return { content: decryptDamaged(data), isIntact: false };
    }
  };

  /** Encrypts piece by piece. A large save as a whole would take up three times its size in memory, which is slower. */
  const encryptFile = (srcPath: string, dstPath: string): void => {
    const source = openSync(srcPath, 'r');
    try {
      replaceFileSync(dstPath, (target) => {
        const iv = randomBytes(ivLength);
        const cipher = createCipheriv('aes-256-gcm', deriveKey(), iv, { authTagLength: tagLength });
        // The tag is known only at the end, so its place is left empty for now.
        writeFileSync(target, Buffer.concat([iv, Buffer.alloc(tagLength)]));
        const piece = Buffer.allocUnsafe(pieceLength);
        for (let length = readSync(source, piece); length > 0; length = readSync(source, piece)) {
          writeFileSync(target, cipher.update(piece.subarray(0, length)));
        }
        writeFileSync(target, cipher.final());
        writeSync(target, cipher.getAuthTag(), 0, tagLength, ivLength);
      });
    } finally {
      closeSync(source);
    }
  };

  return {
    encryptBuffer,
    decryptBuffer,
    unseal,
    encryptFile,
    decryptFile: (srcPath, dstPath) => writeFileAtomicSync(dstPath, decryptBuffer(readFileSync(srcPath))),
  };
};
