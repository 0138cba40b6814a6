/*
 * Runs the service calls first, then the socket messages.
 */
#include "net_bench.h"

int main() {
  zarn::CompareCalls();
  zarn::CompareMessages();
}
