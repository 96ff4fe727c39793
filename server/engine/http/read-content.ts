/** Thrown as soon as a sender has gone past its limit. */
export class TooMuch extends Error {}

/** Collects what comes in, up to a limit. Chunks are copied at once: a tiny one may hold on to a large buffer. */
export async function readContent(
  chunks: AsyncIterable<Uint8Array>,
  most: number,
  took: (bytes: number) => void = () => undefined,
): Promise<Buffer> {
  let content = Buffer.alloc(0);
  let size = 0;
  for await (const chunk of chunks) {
    const end = size + chunk.length;
    if (end > most) throw new TooMuch(`More than ${most} bytes`);
    took(chunk.length);
    if (end > content.length) {
      const grown = Buffer.alloc(Math.min(most, Math.max(end, content.length * 2)));
      content.copy(grown, 0, 0, size);
      content = grown;
    }
    content.set(chunk, size);
    size = end;
  }
  return content.subarray(0, size);
}
