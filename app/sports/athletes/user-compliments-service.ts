/*
 * Reads and writes the compliments about a person through one REST collection. It keeps no list of
 * its own, so whoever shows compliments has to read them again after a change.
 */
import { inject, Injectable } from '@angular/core';
import { userCompliment, type UserCompliment } from '../../../domain/sports/athletes/user-compliment.ts';
import { Collections } from '../../core/rest/collections.ts';

@Injectable({ providedIn: 'root' })
export class UserComplimentsService {
  readonly #compliments = inject(Collections).of(userCompliment);

  /**
   * Both ids narrow the list, so compliments from other enterprises do not appear. `force` is
   * handed to the collection and is off unless asked for.
   */
  getCompliments(profileId: number, enterpriseId: number, skip: number, limit: number, force = false) {
    return this.#compliments.list(
      [
        ['skip', skip],
        ['limit', limit],
        ['enterprise.enterprise_id', enterpriseId],
        ['user_profile_id', profileId],
      ],
      force,
    );
  }
  createCompliment(body: Partial<UserCompliment>): Promise<UserCompliment> {
    return this.#compliments.create(body);
  }
  editCompliment(body: Partial<UserCompliment>, id: number): Promise<UserCompliment> {
    return this.#compliments.update(id, body);
  }
  deleteCompliment(id: number): Promise<unknown> {
    return this.#compliments.remove(id);
  }
}
