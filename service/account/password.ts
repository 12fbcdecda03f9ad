/*
 * Turns a password into a salted scrypt hash of the form `salt:key`, both in base64, and checks a
 * password by deriving the key again with the stored salt.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { promisify } from 'node:util';

const derive = promisify<string, Buffer, number, Buffer>(scrypt);

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(16);
  const key = await derive(password, salt, 32);
  return `${salt.toString('base64')}:${key.toString('base64')}`;
}

export async function isCorrectPassword(password: string, hash: string): Promise<boolean> {
  const [salt = '', key = ''] = hash.split(':').map((part) => Buffer.from(part, 'base64'));
  // `timingSafeEqual` throws if the lengths differ, so the stored key must have the same 32 bytes
  // that `hashPassword` derives.
  return timingSafeEqual(await derive(password, Buffer.from(salt), 32), Buffer.from(key));
}
