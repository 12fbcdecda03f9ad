// Runs in the browser's audio thread, and sends the microphone's samples to the page in blocks of some hundredths of a
// second.
const SAMPLES_AT_ONCE = 2048;

class Capture extends AudioWorkletProcessor {
  samples = new Float32Array(SAMPLES_AT_ONCE);
  count = 0;

  process([[heard] = []]) {
    if (!heard) return true;
    this.samples.set(heard, this.count);
    this.count += heard.length;
    if (this.count === SAMPLES_AT_ONCE) {
      this.port.postMessage(this.samples);
      this.count = 0;
    }
    return true;
  }
}

registerProcessor('capture', Capture);
