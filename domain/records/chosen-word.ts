/**
 * The word that goes with a value: of `count|view|views` the first one goes with one, and of
 * `enterprise|SCHOOLS=school|place` the type of the enterprise chooses one.
 */
export function chosenWord(name: string, words: readonly string[], value: string | undefined): string | undefined {
  if (name === 'enterprise') return words.find((word) => word.startsWith(`${value}=`))?.split('=')[1] ?? words.at(-1);
  return value === undefined ? value : value === '1' ? words[0] : words[1];
}
