import { areSocialScripts, type SocialScripts } from '../../../domain/sports/teams/social-scripts.ts';
import { notValid } from '../../engine/http/refusal.ts';

export function checkSocialScripts({ social_medias }: { social_medias?: SocialScripts }): void {
  if (social_medias && !areSocialScripts(social_medias)) throw notValid('social_medias');
}
