// What the screen kit must know in script; its sizes and surfaces are set in kit.css, all colours in colors.css.
import { colorsTuple, createTheme } from '@mantine/core';

/** Fixed values for places that no style sheet reaches, such as the phone's status bar. */
export const palette = {
  white: '#ffffff',
  brand100: '#dfeae7',
  brand500: '#71a598',
  brand750: '#324f48',
} as const;

const bodyFont = "'Inter Variable', sans-serif";
const headingFont = "'Urbanist Variable', 'Inter Variable', sans-serif";

const dialogProps = {
  // The page behind a dialog stays where it is, but two fingers can still make everything larger.
  removeScrollProps: { allowPinchZoom: true },
  // Shared by all: the press that closes one dialog, or opens a question over it, does nothing to the next one.
  __handledEscapeEvents: new WeakSet<KeyboardEvent>(),
};

export const appTheme = createTheme({
  fontFamily: bodyFont,
  headings: { fontFamily: headingFont },
  breakpoints: { xs: '20em', sm: '30em', md: '48em', lg: '62em', xl: '80em', '2xl': '96em' },
  spacing: { xs: '4px', sm: '8px', md: '16px', lg: '24px', xl: '32px' },
  colors: {
    // Ten steps of the palette's brand group, from light to dark.
    brand: [
      '#eff5f3',
      palette.brand100,
      '#bfd7d1',
      '#81afa3',
      palette.brand500,
      '#558e7e',
      '#578076',
      '#425c55',
      palette.brand750,
      '#3d4a4f',
    ],
    // The kit's greys of dark mode, from text to page.
    dark: [
      '#eff5f3',
      '#cfd3db',
      '#818893',
      '#5c616d',
      '#4c4f59',
      '#3b3e45',
      '#2c333d',
      '#1b1f2d',
      '#1e2023',
      '#000000',
    ],
    teal: colorsTuple('#319795'),
  },
  primaryColor: 'brand',
  primaryShade: { light: 6, dark: 7 },
  autoContrast: false,
  respectReducedMotion: true,
  cursorType: 'pointer',
  activeClassName: '',
  // Plain objects: the components' own `extend` would load them all with the first page.
  components: {
    DrawerRoot: { defaultProps: dialogProps },
    ModalRoot: { defaultProps: dialogProps },
    Button: { defaultProps: { size: 'md' } },
    Checkbox: { defaultProps: { color: 'teal' } },
    Loader: { defaultProps: { color: 'var(--brand500)' } },
    Switch: { defaultProps: { color: 'teal' } },
    Tooltip: { defaultProps: { multiline: true, maw: 320, withArrow: true } },
  },
});
