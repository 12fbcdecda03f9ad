// Connects the real `phoneBridge` to a fake phone, for unit tests.

import { phoneBridge } from '../phoneBridge';
import type { NativeBridge } from '../types';
import { type FakePhone, type FakePhoneSettings, installFakePhone } from './fakePhone';

export type FakeBridge = NativeBridge & { phone: FakePhone };

export function createFakeBridge(settings?: FakePhoneSettings): FakeBridge {
  const phone = installFakePhone(settings);
  return { ...phoneBridge(phone.platform), phone };
}
