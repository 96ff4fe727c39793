import { expectTypeOf, test } from 'vitest';
import { date, flag, images, list, lookup, number, object, person, reference, text, type SpecsOf } from './fields.ts';
import type { LookupRef, NamedPerson } from './references.ts';

interface Booking {
  title: string;
  seats?: number;
  is_open: boolean;
  genre: LookupRef;
  genres: LookupRef[];
  host?: NamedPerson;
  tags: string[];
  place: { town: { name: string; size: number } };
}
type KindFor<Path extends keyof SpecsOf<Booking>> = NonNullable<SpecsOf<Booking>[Path]>;

test("a field's kind must suit the type of its values, at any depth", () => {
  expectTypeOf(flag()).not.toExtend<KindFor<'title'>>();
  expectTypeOf(reference('rooms', { flat: true })).not.toExtend<KindFor<'title'>>();
  expectTypeOf(text()).not.toExtend<KindFor<'seats'>>();
  expectTypeOf(date()).not.toExtend<KindFor<'seats'>>();
  expectTypeOf(number()).not.toExtend<KindFor<'is_open'>>();
  expectTypeOf(person()).not.toExtend<KindFor<'genre'>>();
  expectTypeOf(lookup('GENRES')).not.toExtend<KindFor<'genres'>>();
  expectTypeOf(lookup('GENRES')).not.toExtend<KindFor<'host'>>();
  expectTypeOf(images('pictures')).not.toExtend<KindFor<'tags'>>();
  expectTypeOf(text()).not.toExtend<KindFor<'place'>>();
  expectTypeOf(text()).not.toExtend<KindFor<'place.town.size'>>();

  expectTypeOf(lookup('GENRES')).toExtend<KindFor<'genre'>>();
  expectTypeOf(person()).toExtend<KindFor<'host'>>();
  expectTypeOf(list()).toExtend<KindFor<'tags'>>();
  expectTypeOf(object()).toExtend<KindFor<'place.town'>>();
  expectTypeOf(number()).toExtend<KindFor<'place.town.size'>>();
});
