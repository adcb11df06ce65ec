#pragma once
// The creators decide what an empty slot asks for next. They are asked in this order, and the first that makes an order
// wins:
//   fixed    the next row of "orderfix", in any slot that it names
//   free     slots 1 to 3, every eight hours: something that lies on the board already
//   drawn    slots 1 to 6, each after its wait; 1 and 2 share waves of several orders
//   recycle  slot 7: what the player has piled up
//   those of the live events, in OrderHooks
// Their waits are in the save, and asking moves them.

#include "orders/Order.h"

// The new order, which is among the open ones already, or none.
OrderPtr CreateOrder(int slot, const OrderPtr& finished);

// A villager who isn't waiting already, if there is one. The type is that of the table "orderhead".
int DrawCustomer(int type = 0);
