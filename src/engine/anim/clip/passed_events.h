#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

namespace zarn {

template <class E> struct PassedEvent {
  double moment;  // counted on in loops, as the times are
  E event;
};

// The events between two times, the second included, in the order in which they are passed. In something that goes
// round and round (a length above 0) the times count on, and of several rounds in one step the latest counts.
template <class Events, class E = typename Events::value_type>
std::vector<PassedEvent<E>> PassedEvents(const Events& events, double roundLength, double from, double to) {
  std::vector<PassedEvent<E>> passed;
  for (const E& event : events) {
    double moment = static_cast<double>(event.time);
    if (roundLength > 0 && to > moment) moment += std::floor((to - moment) / roundLength) * roundLength;
    if (moment > from && moment <= to) passed.push_back({moment, event});
  }
  std::ranges::stable_sort(passed, {}, &PassedEvent<E>::moment);
  return passed;
}

}  // namespace zarn
