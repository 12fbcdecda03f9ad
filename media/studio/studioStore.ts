// The studio's pictures, made and in the making. They live here and not in its screen: whoever leaves the tab finds
// everything as it went on meanwhile. The chat page reads from it too, so it brings no other code along.
import { create } from 'zustand';
import { IMAGE_CHAT_ID } from '~/foundation/config/appConstants';
import type { GalleryItem, ProcessingItem } from '../types';

/** The words of the next request stand among those of the chats, and outlive the page as they do. */
export const STUDIO_DRAFT_KEY = String(IMAGE_CHAT_ID);

interface StudioState {
  /** Newest first. */
  pictures: readonly GalleryItem[];
  /** Pictures in the making, the last begun first. */
  cards: readonly ProcessingItem[];
  /** How many pictures of the service's list have arrived, from its beginning. */
  offset: number;
  hasMore: boolean;
  /** The first page is there as it was asked for last: without it, nobody knows where the next one begins. */
  hasFirstPage: boolean;
  isLoadingPage: boolean;
  /** The first page was answered, well or not. */
  hasLoaded: boolean;
  /** The last page asked for did not come. */
  hasFailed: boolean;
  isOpen: boolean;
  /** A picture was finished while the studio was closed. */
  hasUnread: boolean;
}

const EMPTY: StudioState = {
  pictures: [],
  cards: [],
  offset: 0,
  hasMore: true,
  hasFirstPage: false,
  isLoadingPage: false,
  hasLoaded: false,
  hasFailed: false,
  isOpen: false,
  hasUnread: false,
};

export const studioStore = create<StudioState>(() => EMPTY);

export function openStudio(): () => void {
  studioStore.setState({ isOpen: true, hasUnread: false });
  return () => studioStore.setState({ isOpen: false });
}

export const addCards = (added: ProcessingItem[]): void =>
  studioStore.setState(({ cards }) => ({ cards: [...[...added].reverse(), ...cards] }));

/** A page of the gallery may have brought it already. */
export function addPicture(picture: GalleryItem): void {
  studioStore.setState(({ pictures, offset, isOpen }) => {
    if (pictures.some(({ id }) => id === picture.id)) return {};
    return { pictures: [picture, ...pictures], offset: offset + 1, hasUnread: !isOpen };
  });
}

/** Puts the finished picture in its card's place; without a picture the card just goes. */
export function settleCard(cardId: string, picture?: GalleryItem): void {
  if (picture) addPicture(picture);
  studioStore.setState(({ cards }) => ({ cards: cards.filter(({ id }) => id !== cardId) }));
}

export const removePicture = (pictureId: number): void =>
  studioStore.setState(({ pictures, offset }) => {
    const left = pictures.filter(({ id }) => id !== pictureId);
    return { pictures: left, offset: offset - (pictures.length - left.length) };
  });
