export { hasGateway } from './payments/merchant.ts';
export { paymentPurpose } from './payments/payment-purposes.ts';
