/*
 * Joins a stored folder and file name into a picture path, or gives undefined when either is
 * missing or empty.
 */
import type { Sport } from '../../../domain/sports/teams/sport.ts';

export const pictureAt = (folder?: string | null, name?: string | null): string | undefined =>
  folder && name ? `${folder}/${name}` : undefined;

export const sportPicture = ({ sport_image }: Pick<Sport, 'sport_image'>) =>
  pictureAt(sport_image?.file_path, sport_image?.name);
