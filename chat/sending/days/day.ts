// One day of a user who asks, goes away, comes back and loses his connection, all as the seed has it; and what must hold at
// its end.
import type { UserRecord } from '~/foundation/api/types';
import type { ChatMessage } from '~/messages/types';
import type { Chat, ServerMessage } from '../../types';
import { createBrowser, type Page } from './browser';
import { createChance } from './chance';
import { createClock } from './clock';
import { createDayService, namesIn, type Order, QUICK_MODEL, SLOW_MODEL, USER } from './dayService';
import { createLine } from './line';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
/** By then whatever is on its way has come, or never will. */
const REST_MS = 30 * MINUTE;
const MORNING = Date.UTC(2026, 0, 1, 8);

/**
 * `story` tells in order what happened, each entry with its time of day. `faults` is empty if
 * everything held.
 */
export interface Day {
  story: string[];
  faults: string[];
}

/**
 * Lives through 5 to 25 steps drawn from the seed, then an evening without trouble on the line, a
 * night, and a morning on a new page. The checks run twice: in the evening on the page that the
 * user had open, and in the morning on one that had to load everything again. To study a fault,
 * run its seed again and read the story.
 */
export async function liveDay(seed: number): Promise<Day> {
  const clock = createClock(MORNING);
  const story: string[] = [];
  // Cuts the time of day out of the ISO text: 2026-01-01T08:00:00.000Z becomes 08:00:00.
  const note = (text: string) => void story.push(`${new Date(clock.now()).toISOString().slice(11, 19)} ${text}`);
  // Of their own, so that a user does the same however the service is asked.
  const mind = createChance(seed);
  const luck = createChance(seed + 0.5e9);
  const trouble = mind.pick([0.03, 0.1, 0.3]);
  const service = createDayService({ clock, chance: luck, trouble, note });
  const line = createLine({ clock, chance: luck, trouble, serve: service.serve, note });
  const browser = createBrowser({ clock, createFetch: line.createFetch, note });
  const user = { ...USER, settings: { isStreamingActive: mind.is(0.8) } } as unknown as UserRecord;
  for (const title of ['Old', 'Older']) service.addChat({ title, model: QUICK_MODEL });

  // The names of all questions and photos that the user has sent. In the morning, each must be
  // found somewhere or have been dropped on purpose.
  const asked = new Set<string>();
  let lastName = 0;
  let page: Page;
  // Set only while the user is in the chats. While it is undefined, the main loop skips the
  // actions that need an open chat.
  let leave: (() => void) | undefined;

  // Both letters share one counter, so no number comes twice: a photo P1 is followed by the
  // question Q2. The checks find words again by these names alone, so a name must never be reused.
  const nameNext = (letter: 'Q' | 'P') => {
    lastName += 1;
    return `${letter}${lastName}`;
  };

  async function enter(): Promise<void> {
    const entered = page;
    page.enterChats().then(
      (leaveChats) => {
        // The chats may finish opening after the user has already loaded another page. The
        // function of the old page is then ignored, or goAway would leave the wrong page.
        if (entered === page) leave = leaveChats;
      },
      () => note('the chats can not be opened'),
    );
    // The wait is not tied to the opening above. If the chats take longer than this, `leave` is
    // still undefined when the day goes on.
    await clock.pass(mind.between(300, 3000));
  }

  async function openPage(): Promise<void> {
    leave = undefined;
    page = browser.openPage();
    // A new page doesn't know that the line was cut before it opened, so it is told before it
    // begins.
    if (line.state.isOff) page.setOnline(false);
    void page.beginPage(user);
    await clock.pass(50);
    await enter();
  }

  const isFree = (chat: Chat) => !page.isBusy(chat) && !page.isAttaching(page.readAttachments(chat.key));

  const actions = {
    async ask() {
      const { key, id, model } = page.currentChat();
      if (!isFree(page.currentChat())) return;
      const draft = page.readDraft(key);
      const photo = mind.is(0.2) ? nameNext('P') : undefined;
      if (photo) {
        void page.attachFiles(key, [new File([photo], `${photo}.jpg`, { type: 'image/jpeg' })]);
        await clock.pass(500);
      }
      // A question that came back to the composer is often sent again as it is. Otherwise a new
      // one goes below it: the draft "Q1 tell me more" becomes "Q1 tell me more" and "Q2 tell me
      // more" on two lines, and one message then carries both names.
      const words = draft && mind.is(0.7) ? draft : [draft, `${nameNext('Q')} tell me more`].filter(Boolean).join('\n');
      for (const name of [...namesIn(words), photo ?? []].flat()) asked.add(name);
      note(`asks ${JSON.stringify(words)}${photo ? ` with ${photo}` : ''} in chat ${id} (${model})`);
      // The draft must be emptied, because the words are handed over separately. If they stayed,
      // the checks would find an answered question waiting in the composer.
      page.writeDraft(key, '');
      // Not awaited, so that the user can do other things, even end the page, while the answer is
      // on its way.
      void page.sendMessage(key, words);
    },
    async repeat() {
      const { key, id, send, messages } = page.currentChat();
      if (!send.error || !send.asked || !isFree(page.currentChat()) || messages.at(-1)?.isMarkedToDelete) return;
      note(`presses "Repeat" for ${namesIn(send.asked.text).join()} in chat ${id}`);
      void page.repeatQuestion(key);
    },
    async chooseModel() {
      const { key, id, model } = page.currentChat();
      const next = model === SLOW_MODEL ? QUICK_MODEL : SLOW_MODEL;
      note(`chooses ${next} in chat ${id}`);
      void page.changeModel(key, next);
    },
    async beginChat() {
      note('begins the next chat');
      page.openNewChat();
    },
    async openOther() {
      // A chat without an id isn't known to the service yet and can't be opened by id, so it is
      // left out.
      const ids = [...page.chatStore.getState().chats.values()].flatMap(({ id }) => id || []);
      const chatId = mind.pick(ids);
      if (chatId === undefined) return;
      note(`opens chat ${chatId}`);
      page.openChat({ chatId });
    },
    async delete() {
      const { key, id, messages } = page.currentChat();
      if (messages.length === 0 || !isFree(page.currentChat())) return;
      const place = mind.between(0, messages.length - 1);
      // The first press only marks, possibly several messages. The second press, below, is made
      // with the message read again from the store, so that it carries its mark.
      page.pressDelete(key, messages[place] as ChatMessage);
      const marked = page.currentChat().messages.filter(({ isMarkedToDelete }) => isMarkedToDelete);
      note(`deletes ${marked.map(({ text }) => JSON.stringify(text.slice(0, 20))).join()} in chat ${id}`);
      // Must come before the second press, while the marked messages and their names can still be
      // read.
      drop(marked);
      const message = page.currentChat().messages[place];
      if (message) page.pressDelete(key, message);
    },
    async edit() {
      const { key, id, messages } = page.currentChat();
      const questions = messages.filter(({ isAssistant }) => !isAssistant);
      if (questions.length === 0 || !isFree(page.currentChat())) return;
      const question = mind.pick(questions);
      page.editQuestion(key, question);
      await clock.pass(mind.between(500, 20 * SECOND));
      // The marks show that the edit is still open after the pause. If they are gone, there is
      // nothing to send, and no new name is used up.
      const edited = page.findChat(key)?.messages.filter(({ isMarkedToDelete }) => isMarkedToDelete) ?? [];
      if (edited.length === 0) return;
      const words = `${nameNext('Q')} in other words`;
      for (const name of namesIn(words)) asked.add(name);
      note(`puts ${JSON.stringify(question.text)} in chat ${id} into other words: "${words}"`);
      // The new words replace these messages, so their names may vanish from now on.
      drop(edited);
      const [{ id: editedId } = question] = edited;
      // `question` was read before a pause of up to 20 seconds. The message is looked up again, so
      // that the draft goes under the key that it has now.
      const latest = page.findChat(key)?.messages.find((message) => message.id === editedId) ?? question;
      page.writeDraft(page.editKeyOf(latest), words);
      void page.sendEdited(key, words);
    },
    async goAway() {
      note('leaves the chats');
      leave?.();
      leave = undefined;
      await clock.pass(mind.between(1 * SECOND, 2 * MINUTE));
      note('comes back to the chats');
      await enter();
    },
    async reload() {
      const isTold = mind.is(0.8);
      note(isTold ? 'loads the page anew' : 'the browser ends the page');
      page.end({ isTold });
      // Usually the next page begins within 3 seconds. Otherwise up to 40 minutes pass without a
      // page, so an answer may be finished before anybody can receive it.
      await clock.pass(mind.is(0.8) ? mind.between(100, 3000) : mind.between(1 * MINUTE, 40 * MINUTE));
      note('the next page begins');
      await openPage();
    },
    async changeLine() {
      // Read before the line changes, so this is the state that the user is about to have.
      const isOnline = line.state.isOff;
      note(isOnline ? 'is online again' : 'is offline');
      if (isOnline) line.goOn();
      else line.goOff();
      page.setOnline(isOnline);
    },
    async wait() {
      await clock.pass(mind.between(1 * SECOND, 5 * MINUTE));
    },
  };

  // Records names that the user gave up. They may be missing in the morning, and may also stand in
  // a composer although they have an answer.
  function drop(messages: readonly ChatMessage[]): void {
    for (const name of messages.flatMap(namesOf)) service.dropped.add(name);
  }

  // The type demands a weight for each action, so a new action can't be forgotten here. The
  // weights add up to 36, of which `ask` has 12, a third.
  const weights: Record<keyof typeof actions, number> = {
    ask: 12,
    repeat: 8,
    chooseModel: 1,
    beginChat: 2,
    openOther: 3,
    delete: 1,
    edit: 1,
    goAway: 1,
    reload: 3,
    changeLine: 1,
    wait: 3,
  };

  page = browser.openPage();
  await openPage();
  for (let left = mind.between(5, 25); left > 0; left -= 1) {
    const action = mind.oneOf(weights);
    // Outside of the chats only these three make sense. Any other action is skipped, but still
    // uses up its step and the pause after it.
    const isPossible = leave || ['reload', 'changeLine', 'wait'].includes(action);
    if (isPossible) await actions[action]();
    await clock.pass(mind.is(0.7) ? mind.between(100, 20 * SECOND) : mind.between(20 * SECOND, 3 * MINUTE));
  }

  note('the evening: nothing goes wrong any more');
  line.state.trouble = 0;
  // The line must be back before the reload below, or the new page would begin offline and could
  // not get the chats.
  if (line.state.isOff) await actions.changeLine();
  if (!leave) await actions.reload();
  await clock.pass(REST_MS);
  const faults = [...service.faults, ...findFaults('in the evening')];
  note('the next morning');
  page.end();
  await clock.pass(REST_MS);
  await openPage();
  // Chats are compared with the service only once their messages have loaded, so each is opened
  // and given a minute.
  for (const chatId of [0, ...service.chats.keys()]) {
    page.openChat({ chatId });
    await clock.pass(MINUTE);
  }
  faults.push(...findFaults('the next morning'));
  page.end();
  return { story, faults };

  function findFaults(when: string): string[] {
    // The text for the reports also selects the checks: only in the morning is every name looked
    // for.
    const isMorning = when.includes('morning');
    const found: string[] = [];
    const chats = [...page.chatStore.getState().chats.values()];
    const composed = [
      ...Object.values(page.draftStore.getState().texts),
      ...Object.values(page.attachmentStore.getState()).flatMap(({ pictures }) => pictures.map(({ name }) => name)),
    ].flatMap(namesIn);
    const shown = chats
      .flatMap(({ messages }) => messages)
      .filter(({ isAssistant }) => !isAssistant)
      .flatMap(namesOf);
    const stored = [...service.chats.values()]
      .flatMap(({ messages }) => messages)
      .filter(({ type }) => type === 'user')
      .flatMap(namesOfStored);
    // Words of an edit wait until that message is edited again.
    const isThere = (id: number) =>
      [...service.chats.values()].some(({ messages }) => messages.some((m) => m.id === id));
    // The entry "edit 12" belongs to message 12. A name that isn't a number after this becomes
    // NaN, which equals no id, so that entry doesn't count.
    const edits = page
      .readEntries()
      .filter(({ name }) => isThere(Number(name.replace('edit ', ''))))
      .flatMap(({ draft }) => namesIn(draft.text ?? ''));
    const places = new Set([...composed, ...shown, ...stored, ...edits]);
    for (const name of isMorning ? asked : []) {
      if (!places.has(name) && !service.dropped.has(name)) found.push(`${name} has vanished ${when}`);
    }
    for (const { id, names, state } of service.orders) {
      // A question with a whole answer must not wait in a composer, where the user would take it
      // for unanswered and send it again.
      const again = names.filter((name) => composed.includes(name) && !service.dropped.has(name));
      if (state === 'whole' && again.length > 0)
        found.push(`${again} waits in a composer ${when}, and has answer ${id}`);
    }
    for (const chat of chats) found.push(...findChatFaults(chat).map((fault) => `${fault} in chat ${chat.id} ${when}`));
    for (const fault of found) note(`FAULT: ${fault}`);
    return found;
  }

  function findChatFaults(chat: Chat): string[] {
    const { id, messages, hasLoadedMessages, isLoadingMessages, isDeletingMessages } = chat;
    const found: string[] = [];
    // Both checks follow long rests, so whatever is still going on now would never end.
    if (page.isBusy(chat) || isLoadingMessages || isDeletingMessages) found.push('something is going on for ever');
    if (!id || !hasLoadedMessages) return found;
    // Makes messages here and at the service comparable: an answer becomes "Answer 12", and a
    // question its names, such as "Q3". Messages with neither get an empty label and are left out.
    const labelOf = (text: string, names: string[]) => /^Answer \d+/.exec(text)?.[0] ?? names.join();
    const present = messages.map((message) => labelOf(message.text, namesOf(message))).filter(Boolean);
    const stored = (service.chats.get(id)?.messages ?? [])
      .map(({ text, files }) => labelOf(text, namesOfStored({ text, files })))
      .filter(Boolean);
    const count = (labels: string[], label: string) => labels.filter((other) => other === label).length;
    for (const answer of new Set(stored.filter((label) => label.startsWith('Answer')))) {
      const times = count(present, answer);
      // The network had sent the question twice: nobody waits for the second answer.
      const isSecond = (order: Order, index: number, orders: Order[]) =>
        orders.some((o, i) => i !== index && o.requestId === order.requestId);
      // `isSecond` holds for both orders of one request. If orders 4 and 5 share a request and
      // only Answer 4 is shown, the missing Answer 5 is no fault.
      if (times === 0 && !service.orders.some((o, i, a) => `Answer ${o.id}` === answer && isSecond(o, i, a)))
        found.push(`${answer} is not shown`);
      if (times > 1) found.push(`${answer} stands there ${times} times`);
    }
    // An answer that came late may stand below its question here, and after the next one there.
    const isSingle = (label: string) =>
      !label.startsWith('Answer') && count(present, label) === 1 && count(stored, label) === 1;
    // Only questions that stand exactly once on both sides are compared. "Q1, Answer 1, Q2" here
    // and "Q1, Q2, Answer 1" there both become "Q1 Q2", which is no fault.
    const order = present.filter(isSingle).join(' ');
    if (order !== stored.filter(isSingle).join(' ')) found.push(`the messages stand as ${order}`);
    return found;
  }

  function namesOf({ text, images = [], files }: ChatMessage): string[] {
    // Pictures in a message on the page may be mere addresses, so the page has to look up the
    // photo's name. Stored files carry their names themselves.
    return [...images.map((address) => page.photoAt(address).name), ...namesOfStored({ text, files })].flatMap(namesIn);
  }
}

const namesOfStored = ({ text, files }: Pick<ServerMessage, 'text' | 'files'>): string[] =>
  [text, ...(files ?? []).map(({ name }) => name ?? '')].flatMap(namesIn);
