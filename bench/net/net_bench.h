#pragma once

namespace zarn {

void CompareCalls();     // of services
void CompareMessages();  // over a socket
void MeasureRelay();     // of online fights

}  // namespace zarn
