// Reads the server's settings: its port, its host and the address of a real service. An error message is one line, and
// names a value that would work.

interface ListenAddress {
  port: number;
  hostname: string;
}

/** Returns the port and host name on which the server listens. */
export function readListenAddress({ PORT = '3000', HOST }: NodeJS.ProcessEnv): ListenAddress {
  if (!/^\d+$/.test(PORT) || Number(PORT) > 65_535) {
    throw new Error(`PORT is "${PORT}". It must be a number up to 65535, such as 3000.`);
  }
  return { port: Number(PORT), hostname: HOST || 'localhost' };
}

/** Returns the address of the real service, or undefined for the demo service. */
export function readServiceUrl({ SERVICE_URL }: NodeJS.ProcessEnv): string | undefined {
  if (!SERVICE_URL) return undefined;
  if (URL.canParse(SERVICE_URL) && /^https?:$/.test(new URL(SERVICE_URL).protocol)) return SERVICE_URL;
  throw new Error(`SERVICE_URL is "${SERVICE_URL}". It must be a web address, such as https://service.example.`);
}

/** Returns a message that tells why the server can't listen on this port and host name. */
export function explainListenError(
  { code, message }: NodeJS.ErrnoException,
  { port, hostname }: ListenAddress,
): string {
  if (code === 'EADDRINUSE') return `Port ${port} is taken. Set PORT to another, or to 0 for any that is free.`;
  if (code === 'EACCES') return `Port ${port} needs more rights than yours. Set PORT to one above 1023.`;
  if (code === 'ENOTFOUND' || code === 'EADDRNOTAVAIL') {
    return `HOST is "${hostname}", which is no address of this machine. Leave it out, or set it to 0.0.0.0 for all.`;
  }
  return `The server cannot start: ${message}`;
}

export function exitWithError(message: string): never {
  console.error(message);
  process.exit(1);
}
