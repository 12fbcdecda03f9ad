// Mantine's tooltip needs a lot of positioning code. This file keeps that code out of the page's first load: it loads
// when the browser is idle, or when the first tooltip opens.
export { Tooltip as default } from '@mantine/core';
