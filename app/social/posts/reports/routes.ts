import { recordRoutes } from '../../../framework/kinds/record-routes.ts';
import { flaggedPosts } from './flagged-posts.ts';
import { flaggedUsers } from './flagged-users.ts';

export default [...recordRoutes(flaggedPosts), ...recordRoutes(flaggedUsers)];
