// Mantine's tooltip needs a lot of positioning code. In a file of its own, it loads when the first tooltip opens.
export { Tooltip as default } from '@mantine/core';
