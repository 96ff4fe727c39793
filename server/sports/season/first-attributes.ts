/*
 * Defines one optional text attribute for each of three pages about tournaments, in enterprise 1,
 * by turning a small table into records.
 */
import { attributeDefinition } from '../../../domain/admin/config/attribute-definition.ts';
import { pageIdOf } from '../../engine/pages/page-id.ts';
import { seed } from '../../engine/seeds/seed.ts';

/**
 * Holds the page name, the page title shown and the attribute. The page name is also what the page
 * id is derived from, so it can't be reworded like a title.
 */
const ATTRIBUTES = [
  ['TOURNAMENTS', 'Tournaments', 'Trophy'],
  ['TOURNAMENT_EVENTS', 'Matches', 'Referee'],
  ['TOURNAMENT_EVENT_PARTICIPANTS', 'Match participants', 'Kit'],
] as const;

export default seed('attributes of tournaments and matches', 32.56, async ({ addAll, enterprise, lookup }) => {
  // The attribute's internal name is its title in capitals: Trophy is stored as TROPHY.
  await addAll(
    attributeDefinition,
    ATTRIBUTES.map(([page_name, page_display_name, name]) => ({
      enterprise: enterprise(1),
      page_name: { page_id: pageIdOf(page_name), page_name, page_display_name },
      attribute_group: lookup('ATTRIBUTE_GROUPS', 'GENERAL'),
      attribute_name: name.toUpperCase(),
      attribute_display_name: name,
      attribute_type: lookup('ATTRIBUTE_TYPES', 'TEXT_FIELD'),
      sequence_order: 1,
      is_enabled: true,
      is_mandatory: false,
      is_field_level_attribute: false,
    })),
  );
});
