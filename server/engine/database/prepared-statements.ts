import { parse, protocol, type PGlite, type Results } from '@electric-sql/pglite';
import { SEARCHES, type SqlValue } from './database.ts';

const { serialize } = protocol;
const MOST_STATEMENTS = 300;
/** PostgreSQL plans so many runs of a statement for their values, and may then settle on one plan. */
const PLANNED_RUNS = 5;

type Messages = Parameters<typeof parse.parseResults>[0];

interface Statement {
  readonly name: string;
  readonly parameterTypes: readonly number[];
  /** Describes the rows; empty when there are none. */
  readonly description: Messages;
  runs: number;
}

/**
 * Runs each statement as a prepared one. The embedded database would otherwise spend most of a small statement's time on
 * parsing and planning it.
 */
export class PreparedStatements {
  readonly #database: PGlite;
  readonly #known = new Map<string, Statement>();
  #last = 0;

  constructor(database: PGlite) {
    this.#database = database;
  }

  query(sql: string, values: readonly SqlValue[]): Promise<Results<object>> {
    return this.#database.runExclusive(async () => {
      const statement = this.#known.get(sql) ?? (await this.#prepare(sql));
      // Moves it to the end: the first one is the one that was not used for longest.
      this.#known.delete(sql);
      this.#known.set(sql, statement);
      const { name, parameterTypes, description } = statement;
      const texts = values.map((value, i) => {
        if (value === null) return null;
        const type = this.#database.serializers[parameterTypes[i]!];
        return type ? type(value) : String(value);
      });
      const messages = await this.#send(
        ...(SEARCHES.test(sql) && ++statement.runs % PLANNED_RUNS === 0
          ? [serialize.close({ type: 'S', name }), serialize.parse({ name, text: sql })]
          : []),
        serialize.bind({ statement: name, values: texts }),
        serialize.execute({}),
      );
      return parse.parseResults([...description, ...messages], this.#database.parsers)[0] as Results<object>;
    });
  }

  async #prepare(sql: string): Promise<Statement> {
    const name = `s${++this.#last}`;
    const messages = await this.#send(serialize.parse({ name, text: sql }), serialize.describe({ type: 'S', name }));
    const statement = {
      name,
      parameterTypes: parse.parseDescribeStatementResults(messages),
      description: messages.filter((one) => one.name === 'rowDescription'),
      runs: 0,
    };
    const [oldest] = this.#known;
    if (this.#known.size >= MOST_STATEMENTS && oldest) {
      this.#known.delete(oldest[0]);
      await this.#send(serialize.close({ type: 'S', name: oldest[1].name }));
    }
    return statement;
  }

  async #send(...parts: readonly Uint8Array[]): Promise<Messages> {
    const all = Buffer.concat([...parts, serialize.sync()]);
    return (await this.#database.execProtocol(all, { syncToFs: false })).messages;
  }
}
