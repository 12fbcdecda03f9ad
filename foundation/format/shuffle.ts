/** Shuffles the list in place, every order equally likely, and returns it. */
export function shuffleArray<Item>(list: Item[]): Item[] {
  for (let last = list.length - 1; last > 0; last--) {
    const picked = Math.floor(Math.random() * (last + 1));
    [list[last], list[picked]] = [list[picked] as Item, list[last] as Item];
  }
  return list;
}
