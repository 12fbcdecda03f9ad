// Draws the icons of the models' makers, and of the answers that new users can choose in the onboarding questions. Each
// icon is a letter or a sign in a soft tile. The makers' logos aren't copied.
import { Hono } from 'hono';
import { lookUp } from '../../foundation/format/lookUp';
import { ServiceFailure } from '../failure';
import type { ServiceEnv } from '../state';
import type { IconAddresses } from '../types';

const INKS = { light: '#f3f4f8', dark: '#1d2230' };
const ONBOARDING_INK = '#3b82f6';

/** A simple letter or sign for each maker, as an SVG path for an icon of 24 by 24 units. */
const MAKER_SIGNS: Record<string, string> = {
  OpenAI: 'M12 7.5a4.5 4.5 0 1 0 0 9a4.5 4.5 0 1 0 0-9Z',
  Anthropic: 'M8 16.5 12 7.5l4 9M9.6 13.5h4.8',
  Google: 'M15.6 9.2A4.5 4.5 0 1 0 16.5 12.4H12.6',
  Midjourney: 'M7.8 16.5V7.5L12 13l4.2-5.5v9',
  Flux: 'M9.5 16.5v-9h6M9.5 12h4.8',
  Ideogram: 'M12 7.5v9M9.8 7.5h4.4M9.8 16.5h4.4',
  Recraft: 'M9 16.5v-9h3.6a2.5 2.5 0 0 1 0 5H9M12.4 12.5l3 4',
  Perplexity: 'M9.2 16.5v-9h3.6a2.7 2.7 0 0 1 0 5.4H9.2',
  xAI: 'M8.3 7.5l7.4 9M15.7 7.5l-7.4 9',
  DeepSeek: 'M9 7.5v9h2.4a4.5 4.5 0 0 0 0-9Z',
  Kling: 'M9 7.5v9M15.4 7.5 9.2 12.4M11 11l4.6 5.5',
  Veo: 'M8 7.5l4 9 4-9',
  ByteDance: 'M9 12h3.9a2.25 2.25 0 0 1 0 4.5H9v-9h3.5a2.25 2.25 0 0 1 0 4.5',
  'Alibaba Cloud': 'M11.7 7.5a4.3 4.3 0 1 0 0 8.6a4.3 4.3 0 1 0 0-8.6ZM13.2 13.6l3 3.2',
  Others: 'M8 12h.01M12 12h.01M16 12h.01',
};

const FACE = 'M9.3 10h.01M14.7 10h.01';

const ONBOARDING_SIGNS: Record<string, string> = {
  beginner: 'M8 16.5v-2',
  user: 'M8 16.5v-2M12 16.5V12',
  expert: 'M8 16.5v-2M12 16.5V12M16 16.5v-9',
  short: 'M7.5 12h5',
  basic: 'M7.5 10h9M7.5 14h5',
  detailed: 'M7.5 8h9M7.5 12h9M7.5 16h5',
  friendly: `${FACE}M8.8 13.8a4 4 0 0 0 6.4 0`,
  neutral: `${FACE}M9 14.8h6`,
  strictly: 'M8.6 10h1.8M13.6 10h1.8M9 14.8h6',
  mentor: 'M12 8.2 6.5 10.8 12 13.4l5.5-2.6ZM9 12.4v2.8c1.8 1.4 4.2 1.4 6 0v-2.8',
  humor: `${FACE}M8.6 13.2h6.8a3.4 3.4 0 0 1-6.8 0Z`,
};

function slugOf(maker: string): string {
  return maker.toLowerCase().replace(' ', '-');
}

const MAKERS_BY_SLUG = new Map(Object.keys(MAKER_SIGNS).map((maker) => [slugOf(maker), maker]));

/** Returns the URLs of a maker's icon in a light colour, for dark mode, and in a dark colour, for light mode. */
export function makerIcon(maker: string): IconAddresses {
  const address = `/api/icons/${slugOf(maker)}`;
  return { light: `${address}-light.svg`, dark: `${address}-dark.svg` };
}

function draw(sign: string, ink: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" fill="none" stroke="${ink}" stroke-linecap="round" stroke-linejoin="round"><rect x="1.5" y="1.5" width="21" height="21" rx="6.5" fill="${ink}" fill-opacity=".1" stroke="none"/><path d="${sign}" stroke-width="2"/></svg>`;
}

/** The response headers for an SVG picture. */
export const PICTURE_HEADERS = { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'public, max-age=86400' };

/** Returns the routes that send the icons of the models' makers and of the answers to the onboarding questions. */
export function iconRoutes() {
  return new Hono<ServiceEnv>()
    .get('/icons/onboarding/:file{[a-z]+\\.svg}', (c) => {
      const sign = lookUp(ONBOARDING_SIGNS, c.req.param('file').replace('.svg', ''));
      if (!sign) throw new ServiceFailure(404, 'not_found');
      return c.body(draw(sign, ONBOARDING_INK), 200, PICTURE_HEADERS);
    })
    .get('/icons/:file{[a-z-]+-(?:light|dark)\\.svg}', (c) => {
      const [, slug = '', ink] = /^(.+)-(light|dark)\.svg$/.exec(c.req.param('file')) ?? [];
      const sign = MAKER_SIGNS[MAKERS_BY_SLUG.get(slug) ?? ''];
      if (!sign) throw new ServiceFailure(404, 'not_found');
      return c.body(draw(sign, INKS[ink as keyof typeof INKS]), 200, PICTURE_HEADERS);
    });
}
