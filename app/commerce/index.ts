export { PaymentGateway } from './payments/payment-gateway.ts';
