// The kit's tooltip brings everything that places things beside each other: it comes with the first one that opens.
export { Tooltip as default } from '@mantine/core';
