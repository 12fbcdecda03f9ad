// The settings of Mantine, our component library, that must be in a script. The rest is in style sheets: kit.css sets
// the sizes and surfaces of Mantine's components, and colors.css the application's own colours.
import { colorsTuple, createTheme } from '@mantine/core';

/** Colours that scripts need as values. They must be the same as in colors.css. */
export const palette = {
  white: '#ffffff',
  brand100: '#dfeae7',
  brand500: '#71a598',
  brand750: '#324f48',
} as const;

const bodyFont = "'Inter Variable', sans-serif";
const headingFont = "'Urbanist Variable', 'Inter Variable', sans-serif";

const dialogProps = {
  // The page behind a dialog can't scroll, but the user can still zoom with two fingers.
  removeScrollProps: { allowPinchZoom: true },
  // All dialogs share this set, so that one press of Escape has only one effect: it closes one dialog, or opens a
  // confirmation over that dialog, and doesn't also close the next one.
  __handledEscapeEvents: new WeakSet<KeyboardEvent>(),
};

/** The settings for Mantine's provider. */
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
    // Mantine's greys for dark mode, from the text to the page's background.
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
  // Plain objects, because `Button.extend` and the like would load all these components with the first page.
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
