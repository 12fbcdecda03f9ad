// Reads and checks the body of a request.
import type { Context } from 'hono';
import { z } from 'zod';
import { isFailureCode, ServiceFailure } from './failure';

/** The schema of an e-mail address in a request. */
export const emailField = z
  .string()
  .trim()
  .toLowerCase()
  .pipe(z.email({ error: 'invalid_email' satisfies string }));

/** The schema of a new password in a request. */
export const newPasswordField = z.string().min(8, 'password_length').max(32, 'password_length');

/**
 * Reads a JSON body and checks it. A rule of the schema can have a failure code as its message. If the body breaks this
 * rule, the error response has this code.
 */
export async function readBody<T>(c: Context, schema: z.ZodType<T>): Promise<T> {
  const body = await c.req.json().catch(() => undefined);
  const result = schema.safeParse(body);
  if (result.success) return result.data;
  const message = result.error.issues[0]?.message ?? '';
  throw new ServiceFailure(400, isFailureCode(message) ? message : 'bad_request');
}

/** Reads a body that consists of form fields and files. */
export async function readForm(c: Context): Promise<FormData> {
  return c.req.formData().catch(() => {
    throw new ServiceFailure(400, 'bad_request');
  });
}

/** Returns the service's own origin, taken from the request's URL. */
export function originOf(c: Context): string {
  return new URL(c.req.url).origin;
}
