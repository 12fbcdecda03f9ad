// Simulates one day of a user who asks questions, leaves, returns and loses the connection. The seed decides everything
// that happens.
import type { UserRecord } from '~/foundation/api/types';
import type { ChatMessage } from '~/messages/types';
import type { Chat } from '../../types';
import { createBrowser } from './browser';
import { createClock } from './clock';
import { createConnection } from './connection';
import { createDayService, QUICK_MODEL, SLOW_MODEL } from './dayService';
import { findFaults, namesInAttachments, namesInMessage } from './findFaults';
import { createOtherDevice } from './otherDevice';
import { namesInText, writeLookalikeQuestion } from './questions';
import { createRandom } from './random';
import { createRepeatTracker } from './repeatTracker';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
/** After this time, each answer that is under way has arrived, or never will. */
const REST_MS = 30 * MINUTE;
const MORNING = Date.UTC(2026, 0, 1, 8);

interface Day {
  story: string[];
  faults: string[];
}

interface Habits {
  /** The user also asks several models at once. */
  hasPanes?: boolean;
  /** The user also works on another device while this one isn't used. */
  hasOtherDevice?: boolean;
}

export async function simulateDay(seed: number, { hasPanes = false, hasOtherDevice = false }: Habits): Promise<Day> {
  const clock = createClock(MORNING);
  const story: string[] = [];
  const note = (text: string) => void story.push(`${new Date(clock.now()).toISOString().slice(11, 19)} ${text}`);
  // The user and the service have their own random numbers. So with the same seed, the user does the same things,
  // however many requests the service gets.
  const mind = createRandom(seed);
  const luck = createRandom(-seed);
  const trouble = mind.pick([0.03, 0.1, 0.3]);
  const settings = { isStreamingActive: mind.is(0.8) };
  const user = { id: 1, currentChatModelWeb: QUICK_MODEL, settings } as UserRecord;
  const service = createDayService({ user, clock, chance: luck, trouble, note });
  const line = createConnection({ clock, chance: luck, trouble, serve: service.serve, note });
  const browser = createBrowser({ clock, createFetch: line.createFetch, note });
  for (const title of ['Old', 'Older']) service.addChat({ title, model: QUICK_MODEL });
  service.addChat({ title: 'Helper', model: QUICK_MODEL, assistant: { id: 7, name: 'Helper' } as Chat['assistant'] });

  const insistence = createRepeatTracker(clock, () => line.state.isOff);

  /** The names of all questions and files that must not be lost. */
  const asked = new Set<string>();
  /**
   * True once a toast has said that some files can't be attached together. The check at the end of the day then ignores
   * missing files.
   */
  let hasHeardOfFiles = false;
  let lastName = 0;
  let page = browser.openPage();
  let leave: (() => void) | undefined;

  function nameNext(letter: 'Q' | 'P' | 'D'): string {
    lastName += 1;
    return `${letter}${lastName}`;
  }

  /**
   * Attaches a file. Resolves with its name, or with nothing if it can't be attached together with the other files, or
   * if the service hasn't read it.
   */
  async function attach(key: string, letter: 'P' | 'D'): Promise<string | undefined> {
    const name = nameNext(letter);
    const file =
      letter === 'P' ? { name: `${name}.jpg`, type: 'image/jpeg' } : { name: `${name}.txt`, type: 'text/plain' };
    const before = namesInAttachments(page.readAttachments(key));
    void page.attachFiles(key, [new File([name], file.name, file)]);
    // Offline, a document waits for the connection. The user doesn't wait that long, and continues without the
    // document.
    const tooLate = clock.now() + MINUTE;
    do await clock.pass(500);
    while (page.isAttaching(page.readAttachments(key)) && clock.now() < tooLate);
    if (page.isAttaching(page.readAttachments(key))) {
      page.removeDocument(key);
      // The earlier document stays attached until the new one is ready. `removeDocument` removes both, so the earlier
      // one doesn't count as lost.
      for (const other of before) if (other.startsWith('D')) service.dropped.add(other);
    }
    const attached = namesInAttachments(page.readAttachments(key));
    if (!attached.includes(name)) return undefined;
    // A newly attached document replaces the earlier one in the composer, so the earlier one doesn't count as lost.
    for (const other of before) if (!attached.includes(other)) service.dropped.add(other);
    asked.add(name);
    return name;
  }

  function writeQuestion(): string {
    const name = nameNext('Q');
    // Some questions have the same text as others. Such questions can't be told apart, so `asked` doesn't contain them,
    // and it isn't checked whether one of them is lost.
    if (mind.is(0.2)) return writeLookalikeQuestion(name);
    asked.add(name);
    return `${name} tell me\nmore`;
  }

  /**
   * Returns whether no question in the chat awaits an answer on this device. Checks the open page and the browser's
   * storage.
   */
  function isAtRest(chatId: number): boolean {
    const chat = [...page.chatStore.getState().chats.values()].find(({ id }) => id === chatId);
    const kept = page.readEntries().flatMap(({ name, draft }) => (name === `${chatId}` ? (draft.underWay ?? []) : []));
    const underWay = [...kept, ...((chat && page.questionsUnderWayStore.getState()[chat.key]) ?? [])];
    return chat !== undefined && !page.isBusy(chat) && underWay.every(({ state }) => state === 'refused');
  }

  const otherDevice = createOtherDevice({
    service,
    chance: createRandom(seed + 0.5),
    writeQuestion() {
      const name = nameNext('Q');
      asked.add(name);
      return `${name} from elsewhere`;
    },
    isFree: isAtRest,
    note,
  });

  /** Opens each chat, as a user does who returns to it. */
  async function openAll(): Promise<void> {
    const newChats = [0, ...service.folders.map(({ id }) => id)].map((folderId) => ({ chatId: 0, folderId }));
    for (const chat of [...newChats, ...[...service.chats.keys()].map((chatId) => ({ chatId }))]) {
      page.openChat(chat);
      await clock.pass(MINUTE);
    }
  }

  async function enter(): Promise<void> {
    const entered = page;
    page.enterChats().then(
      (leaveChats) => {
        if (entered === page) leave = leaveChats;
      },
      () => note('the chats can not be opened'),
    );
    await clock.pass(mind.between(300, 3000));
  }

  async function beginPage(): Promise<void> {
    leave = undefined;
    insistence.watch(page);
    page.toastStore.subscribe(({ shown }) => {
      hasHeardOfFiles ||= shown.some(({ title }) => /upload_(only_one_document|document_with|images_with)/.test(title));
    });
    page.setOnline(!line.state.isOff);
    void page.beginPage(user);
    await clock.pass(50);
    await enter();
  }

  /**
   * Returns the chat that the user sees. If there are panes, this is the chat of a random pane, because the panes cover
   * the page's open chat.
   */
  function chatInSight() {
    const { panes } = page.modelPaneStore.getState();
    const pane = panes.length > 0 ? page.findChat(mind.pick(panes).chatKey) : undefined;
    return { chat: pane ?? page.currentChat(), options: pane && page.sendOptionsOf(pane.model), isPane: Boolean(pane) };
  }

  const isFree = (chat: Chat) => !page.isBusy(chat) && !page.isAttaching(page.readAttachments(chat.key));

  function drop(messages: readonly ChatMessage[]): void {
    // Returns the unsent texts of an edit, from this page and from the browser's storage. They are deleted with the
    // edited message.
    const editTexts = (key: string) => [
      page.readDraft(key),
      ...page.readEntries().flatMap(({ name, draft }) => (name === key ? (draft.text ?? []) : [])),
    ];
    const names = messages.flatMap((message) => [
      ...namesInMessage(page, message),
      ...editTexts(page.editDraftKeyOf(message)).flatMap(namesInText),
    ]);
    for (const name of names) service.dropped.add(name);
  }

  const actions = {
    async ask() {
      const { chat, options, isPane } = chatInSight();
      const { key, id, model, assistant } = chat;
      if (!isFree(chat)) return;
      const file = !isPane && mind.is(0.25) ? await attach(key, assistant || mind.is(0.3) ? 'D' : 'P') : undefined;
      const draft = page.readDraft(key);
      const isEnough = draft ? mind.is(0.7) : file && mind.is(0.2);
      const words = isEnough ? draft : [draft, writeQuestion()].filter(Boolean).join('\n');
      note(`asks ${JSON.stringify(words)}${file ? ` with ${file}` : ''} in chat ${id} (${model})`);
      page.writeDraft(key, '');
      void page.sendMessage(key, words, options);
    },
    async askSeveral() {
      const { isBeginning } = page.modelPaneStore.getState();
      if (!hasPanes || isBeginning) return;
      const words = page.readDraft(page.MULTI_MODEL_QUESTION_KEY) || `${nameNext('Q')} for each of you`;
      const models = mind.pick([
        [QUICK_MODEL, SLOW_MODEL],
        [QUICK_MODEL, 'o3', SLOW_MODEL],
      ]);
      for (const name of namesInText(words)) asked.add(name);
      note(`asks ${models.join()}: "${words}"`);
      page.modelPaneStore.setState({ isOpen: true, models });
      page.writeDraft(page.MULTI_MODEL_QUESTION_KEY, '');
      void page.askModels(words, models, 0);
    },
    async closePanes() {
      if (page.modelPaneStore.getState().panes.length === 0) return;
      note('closes the panes');
      page.closeAllPanes();
    },
    async repeat(): Promise<void> {
      const { chat, options } = chatInSight();
      const { key, id, send, messages } = chat;
      if (!send.error || !send.question || !isFree(chat) || messages.at(-1)?.isMarkedToDelete) return;
      note(`presses "Repeat" for ${JSON.stringify(send.question.text)} in chat ${id}`);
      if (insistence.press(send.question.id)) {
        service.giveUp([...namesInText(send.question.text), ...namesInAttachments(send.question.attachments)]);
      }
      void page.repeatQuestion(key, options);
      // Half of the time, the user goes on to something else. Otherwise they only wait for a minute, and repeat the
      // question again if it has failed again.
      if (mind.is(0.5)) return;
      await clock.pass(MINUTE);
      await actions.repeat();
    },
    async chooseModel() {
      const { key, id, model, assistant } = page.currentChat();
      if (assistant) return;
      const next = model === SLOW_MODEL ? QUICK_MODEL : SLOW_MODEL;
      note(`chooses ${next} in chat ${id}`);
      void page.changeModel(key, next);
    },
    async beginChat() {
      note('begins the next chat');
      page.openNewChat();
    },
    async openOther() {
      const ids = [...page.chatStore.getState().chats.values()].flatMap(({ id }) => id || []);
      const chatId = mind.pick(ids);
      if (chatId === undefined) return;
      note(`opens chat ${chatId}`);
      page.openChat({ chatId });
    },
    async openAssistant() {
      note('goes to the assistants');
      void page.chooseFilter('assistant');
    },
    async delete() {
      const { chat } = chatInSight();
      const { key, id, messages } = chat;
      if (messages.length === 0 || !isFree(chat)) return;
      const place = mind.between(0, messages.length - 1);
      page.markOrDeleteMessage(key, messages[place] as ChatMessage);
      const marked = (page.findChat(key)?.messages ?? []).filter(({ isMarkedToDelete }) => isMarkedToDelete);
      note(`deletes ${marked.map(({ text }) => JSON.stringify(text.slice(0, 20))).join()} in chat ${id}`);
      drop(marked);
      const message = page.findChat(key)?.messages[place];
      if (message) page.markOrDeleteMessage(key, message);
    },
    async edit() {
      const { key, id, messages } = page.currentChat();
      const questions = messages.filter(({ isAssistant }) => !isAssistant);
      if (questions.length === 0 || !isFree(page.currentChat())) return;
      page.editQuestion(key, mind.pick(questions));
      await clock.pass(mind.between(500, 20 * SECOND));
      const marked = (page.findChat(key)?.messages ?? []).filter(({ isMarkedToDelete }) => isMarkedToDelete);
      const [edited] = marked;
      if (!edited?.isEditing) return;
      const words = writeQuestion();
      note(`puts ${JSON.stringify(edited.text)} in chat ${id} into other words: ${JSON.stringify(words)}`);
      drop(marked);
      page.writeDraft(page.editDraftKeyOf(edited), words);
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
      await clock.pass(mind.is(0.8) ? mind.between(100, 3000) : mind.between(1 * MINUTE, 40 * MINUTE));
      note('the next page begins');
      page = browser.openPage();
      await beginPage();
    },
    async changeLine() {
      const isOnline = line.state.isOff;
      note(isOnline ? 'is online again' : 'is offline');
      if (isOnline) line.goOn();
      else line.goOff();
      page.setOnline(isOnline);
    },
    async layAside() {
      note('lays the device aside');
      for (let left = mind.between(1, 4); left > 0; left -= 1) {
        await clock.pass(mind.between(1 * SECOND, 10 * MINUTE));
        otherDevice.act();
      }
      await clock.pass(mind.between(1 * SECOND, 20 * MINUTE));
      note('takes the device up again');
      page.comeBack();
    },
    async wait() {
      await clock.pass(mind.between(1 * SECOND, 5 * MINUTE));
    },
  };

  const weights: Record<keyof typeof actions, number> = {
    ask: 12,
    askSeveral: hasPanes ? 3 : 0,
    closePanes: hasPanes ? 1 : 0,
    repeat: 8,
    chooseModel: 1,
    beginChat: 2,
    openOther: 3,
    openAssistant: 0.5,
    delete: 1,
    edit: 1,
    goAway: 1,
    reload: 3,
    changeLine: 1,
    wait: 3,
    layAside: hasOtherDevice ? 4 : 0,
  };

  await beginPage();
  for (let left = mind.between(5, 25); left > 0; left -= 1) {
    const action = mind.oneOf(weights);
    const isPossible = leave || ['reload', 'changeLine', 'wait', 'layAside'].includes(action);
    if (isPossible) await actions[action]();
    await clock.pass(mind.is(0.7) ? mind.between(100, 20 * SECOND) : mind.between(20 * SECOND, 3 * MINUTE));
  }

  note('from now on nothing goes wrong any more');
  line.state.trouble = 0;
  if (line.state.isOff) await actions.changeLine();
  if (!leave) await actions.reload();
  await clock.pass(REST_MS);
  if (hasOtherDevice) await openAll();
  const faults = [...service.faults, ...findFaults(page, service)];

  note('the next morning');
  page.end();
  page = browser.openPage();
  await beginPage();
  void page.chooseFilter('assistant');
  await clock.pass(MINUTE);
  await openAll();
  const missed = [...asked].filter((name) => name.startsWith('Q') || !hasHeardOfFiles);
  faults.push(...findFaults(page, service, missed).map((fault) => `${fault}, the next morning`));
  page.end();
  return { story, faults };
}
