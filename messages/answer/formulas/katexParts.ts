// The renderer and its styles come as one part.
import 'katex/dist/katex.min.css';

export { default } from 'katex';
