import { Fragment, type ReactNode } from 'react';
import type { TextKey } from '~/foundation/format/translate';
import { lookUpText, type TextValues } from '~/foundation/shell/language';
import { type MarkupNode, parseMarkup } from './markupParser';

function draw(nodes: MarkupNode[]): ReactNode {
  return nodes.map((node, place) => {
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text never change their order.
    if (typeof node === 'string') return <Fragment key={place}>{node}</Fragment>;
    const { tag: Tag, href, opensNewTab, style, children } = node;
    // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text never change their order.
    if (Tag === 'br') return <br key={place} />;
    const link = Tag === 'a' ? { href, ...(opensNewTab && { target: '_blank', rel: 'noopener noreferrer' }) } : {};
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: the pieces of a text never change their order.
      <Tag key={place} style={style} {...link}>
        {draw(children)}
      </Tag>
    );
  });
}

interface MarkupProps {
  of: TextKey;
  values?: TextValues;
}

/** Shows an interface text that contains HTML tags. For all other interface texts, use `t`: they are plain text. */
export const Markup = ({ of, values }: MarkupProps): ReactNode => draw(parseMarkup(lookUpText(of), values));
