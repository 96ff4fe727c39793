import { inject, Injectable } from '@angular/core';
import type { Proof } from '../../../domain/engagement/treasure-hunts/clue-checks.ts';
import {
  treasureHuntRun,
  type TreasureHuntNavigatedClue,
  type TreasureHuntUserNavigation as Run,
} from '../../../domain/engagement/treasure-hunts/treasure-hunt-run.ts';
import { treasureHunt, type TreasureHunt } from '../../../domain/engagement/treasure-hunts/treasure-hunt.ts';
import { huntStatus } from '../../../domain/engagement/treasure-hunts/hunt-status.ts';
import { Collections } from '../../core/rest/collections.ts';

export type Arrival = Pick<TreasureHuntNavigatedClue, 'clue_id'> & Proof;

@Injectable({ providedIn: 'root' })
export class TreasureHuntService {
  readonly #hunts = inject(Collections).of(treasureHunt);
  readonly #runs = inject(Collections).of(treasureHuntRun);

  async getTreasureHuntList(enterpriseId: number, force = false): Promise<TreasureHunt[]> {
    const hunts = await this.#hunts.special<TreasureHunt[]>('all', [['enterprise.enterprise_id', enterpriseId]], force);
    const now = new Date();
    return hunts.map((hunt) => ({ ...hunt, status: huntStatus(hunt, now) }));
  }

  /** Keys are not published, so the server compares them. */
  async isKeyOf(huntId: number, clue_id: number, key: string): Promise<boolean> {
    return (await this.#hunts.run<{ is_valid: boolean }>('checkKey', { clue_id, key }, huntId)).is_valid;
  }

  /** The runs of one player, or of all. */
  async getTreasureHuntNavigation(enterpriseId: number, huntId: number, profileId: number | ''): Promise<Run[]> {
    const whose = profileId === '' ? [] : [['user_profile_id', profileId] as const];
    const query = [['enterprise.enterprise_id', enterpriseId], ['treasure_hunt_id', huntId], ...whose] as const;
    return (await this.#runs.list(query, true)).rows;
  }

  createTreasureHuntUserNavigation(run: Partial<Run>): Promise<Run> {
    return this.#runs.create(run);
  }

  /** The server stamps new arrivals, and closes the run at the last one. */
  patchTreasureHuntUserNavigation(runId: number, run: { user_navigated_clues: readonly Arrival[] }): Promise<Run> {
    return this.#runs.patch(runId, run);
  }
}
