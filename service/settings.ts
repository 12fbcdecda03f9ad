// Where this server listens and which service stands behind it. What is wrong is said in one line, with what would do.

interface ListenAddress {
  port: number;
  hostname: string;
}

export function readListenAddress({ PORT = '3000', HOST }: NodeJS.ProcessEnv): ListenAddress {
  if (!/^\d+$/.test(PORT) || Number(PORT) > 65_535) {
    throw new Error(`PORT is "${PORT}". It must be a number up to 65535, such as 3000.`);
  }
  return { port: Number(PORT), hostname: HOST || 'localhost' };
}

/** Unset: the stand-in. */
export function readServiceUrl({ SERVICE_URL }: NodeJS.ProcessEnv): string | undefined {
  if (!SERVICE_URL) return undefined;
  if (URL.canParse(SERVICE_URL) && /^https?:$/.test(new URL(SERVICE_URL).protocol)) return SERVICE_URL;
  throw new Error(`SERVICE_URL is "${SERVICE_URL}". It must be a web address, such as https://service.example.`);
}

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
