import { useState } from 'react';
import { httpClient } from '~/foundation/http/httpClient';
import { failureText } from '~/foundation/shell/failureText';

interface CodeOutput {
  stdout?: string;
  stderr?: string;
}

/** Whether the service is running a program, and the program's output. */
export interface CodeRun {
  isRunning: boolean;
  output?: CodeOutput;
}

/** Returns a function that lets the service run a Python program from an answer, and the state of this run. */
export function useCodeRun(messageId: number | undefined, blockIndex: number | undefined) {
  const [run, setRun] = useState<CodeRun>();

  async function start() {
    setRun({ isRunning: true });
    try {
      const output = await httpClient.postData<CodeOutput | undefined>('/message/run-code', { messageId, blockIndex });
      setRun({ isRunning: false, output });
    } catch (failure) {
      const stderr = failureText(failure);
      setRun({ isRunning: false, output: { stderr } });
    }
  }

  return { run, start };
}
