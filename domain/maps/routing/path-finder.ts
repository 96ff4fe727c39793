import type { NavPath, NavPathNetwork, Position } from '../../facilities/sites/floor-files.ts';

/** In seconds. A direction without a positive weight can't be walked. */
export interface Weights {
  readonly forward?: number;
  readonly backward?: number;
}
export interface FoundPath {
  readonly path: Position[];
  readonly weight: number;
}
export interface Vertex {
  /** As the file has it. */
  readonly position: Position;
  /** The edges that leave it, with their weights. */
  readonly edges: Map<Vertex, number>;
  /** Also those from which it can only be entered. */
  readonly neighbours: Set<Vertex>;
}

const keyOf = ([longitude, latitude]: Position) => `${Math.round(longitude * 1e9)},${Math.round(latitude * 1e9)}`;

/** A binary heap that gives the cheapest entry first. */
class Frontier {
  readonly #entries: [cost: number, vertex: Vertex][] = [];

  push(entry: [number, Vertex]): void {
    const entries = this.#entries;
    let at = entries.length;
    for (let above = (at - 1) >> 1; at && entries[above]![0] > entry[0]; at = above, above = (at - 1) >> 1)
      entries[at] = entries[above]!;
    entries[at] = entry;
  }

  pop(): [number, Vertex] | undefined {
    const entries = this.#entries;
    const [first, last] = [entries[0], entries.pop()];
    if (!last || !entries.length) return first;
    let at = 0;
    for (let below = 1; below < entries.length; at = below, below = 2 * at + 1) {
      if ((entries[below + 1]?.[0] ?? Infinity) < entries[below]![0]) below++;
      if (entries[below]![0] >= last[0]) break;
      entries[at] = entries[below]!;
    }
    entries[at] = last;
    return first;
  }
}

/** Dijkstra's search over a network of lines, which join where they share a vertex. */
export class PathFinder {
  readonly #vertices = new Map<string, Vertex>();

  constructor(network: NavPathNetwork, weigh: (a: Position, b: Position, line: NavPath['properties']) => Weights) {
    for (const feature of network.features) {
      if (feature?.geometry?.type !== 'LineString') continue;
      const line = feature.geometry.coordinates.map((position) => this.#vertexAt(position));
      for (const [i, b] of line.slice(1).entries()) {
        const a = line[i]!;
        const { forward, backward } = weigh(a.position, b.position, feature.properties);
        this.#join(a, b, forward);
        this.#join(b, a, backward);
      }
    }
  }

  get vertices(): Vertex[] {
    return [...this.#vertices.values()];
  }

  /** Between two vertices, both included. Nothing when no path joins them. */
  findPath(from: Position, to: Position): FoundPath | undefined {
    const [start, end] = [this.#vertices.get(keyOf(from)), this.#vertices.get(keyOf(to))];
    if (!start || !end) return undefined;
    const reached = new Map<Vertex, { cost: number; via?: Vertex }>([[start, { cost: 0 }]]);
    const frontier = new Frontier();
    for (let next: [number, Vertex] | undefined = [0, start]; next && next[1] !== end; next = frontier.pop()) {
      const [soFar, via] = next;
      if (soFar > reached.get(via)!.cost) continue;
      for (const [vertex, weight] of via.edges) {
        const cost = soFar + weight;
        if (cost >= (reached.get(vertex)?.cost ?? Infinity)) continue;
        reached.set(vertex, { cost, via });
        frontier.push([cost, vertex]);
      }
    }
    if (!reached.has(end)) return undefined;
    const path: Position[] = [];
    for (let at: Vertex | undefined = end; at; at = reached.get(at)!.via) path.push(at.position);
    return { path: path.reverse(), weight: reached.get(end)!.cost };
  }

  /** The network without its bends: from each junction or end to the next ones. */
  compacted(): [Position, Position][] {
    const isBend = ({ neighbours }: Vertex) => neighbours.size === 2;
    return this.vertices.flatMap((junction) =>
      (isBend(junction) ? [] : [...junction.edges.keys()]).map((first): [Position, Position] => {
        let [before, at] = [junction, first];
        while (isBend(at)) [before, at] = [at, [...at.neighbours].find((one) => one !== before)!];
        return [junction.position, at.position];
      }),
    );
  }

  #vertexAt(position: Position): Vertex {
    const key = keyOf(position);
    if (!this.#vertices.has(key)) this.#vertices.set(key, { position, edges: new Map(), neighbours: new Set() });
    return this.#vertices.get(key)!;
  }

  /** Of two lines between the same vertices, the quicker counts. */
  #join(from: Vertex, to: Vertex, weight: number | undefined): void {
    if (!weight || weight >= (from.edges.get(to) ?? Infinity)) return;
    from.edges.set(to, weight);
    from.neighbours.add(to);
    to.neighbours.add(from);
  }
}
