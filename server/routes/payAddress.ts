import type { FastifyRequest } from "fastify";

/** The page on which an order is paid. */
export const payAddress = (orderId: string, { protocol, host }: FastifyRequest) =>
  `${protocol}://${host}/api/pay/${orderId}`;
