// Mantine's tooltip, in a file of its own, because its positioning code is too large for the page's first load. The
// code loads when the first tooltip opens. For signed-in users, it usually loads earlier, while the browser is idle.
export { Tooltip as default } from '@mantine/core';
