export { billPages } from './tenants/billing/bill-pages.ts';
export { contractPages, switchContract } from './tenants/billing/contract-pages.ts';
export { InviteService } from './tenants/invitations/invite-service.ts';
export { userActions } from './users/user-actions.ts';
export { creatingUser } from './users/new-user-action.ts';
export { RequestNames } from './users/request-names.ts';
