/*
 * Checks how `parsePaymentResponse` sorts the service's responses into a payment page, a gift's
 * code, a finished payment or an unclear result.
 */
import { expect, test } from 'vitest';
import { parsePaymentResponse } from './paymentWindow';

// Text that is neither empty nor an absolute web address must not count as paid.
test.each([
  ['https://pay.example/1?a=b', { kind: 'page', address: 'https://pay.example/1?a=b' }],
  [' http://pay.example\n', { kind: 'page', address: 'http://pay.example' }],
  ['javascript:alert(1)', { kind: 'unclear' }],
  ['//pay.example/1', { kind: 'unclear' }],
  ['/pay/1', { kind: 'unclear' }],
  ['OK', { kind: 'unclear' }],
  ['<!doctype html><title>Sign in</title>', { kind: 'unclear' }],
  ['', { kind: 'paid' }],
  [{}, { kind: 'paid' }],
  [null, { kind: 'paid' }],
  [{ token: 'GIFT' }, { kind: 'gift', code: 'GIFT' }],
])('the response %j means %o', (answer, meaning) => {
  expect(parsePaymentResponse(answer)).toEqual(meaning);
});
