#pragma once

namespace zarn {

void CompareCalls();     // of services
void CompareMessages();  // over a socket

}  // namespace zarn
