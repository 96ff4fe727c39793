/** A star whom the fans of a board can cheer. */
export interface StarCard {
  _id: number;
  /** The star's id, by which cheers are counted. */
  id: number;
  star_id: number;
  type: 'star';
  name: string;
  image_path?: string;
  image_name?: string;
  /** The person's own cheers. */
  cheerCount: number;
  cheerCountDisplayValue: number;
  /** Those of all fans, as last known. */
  totalCheerCount: number;
  /** Own cheers that have been reported, and so are part of the next message's count. */
  publisedCheerCount?: number;
}
