/*
 * Swaps in a new open project and holds the former one until the next swap.
 */
#include "HostApplication.h"

#include <utility>

HostApplication::HostApplication() = default;
HostApplication::~HostApplication() = default;

void HostApplication::open(std::unique_ptr<HeadlessHost> project) {
  // The assignment to before_ destroys the project kept there, and by then open_ already holds the
  // new one.
  before_ = std::exchange(open_, std::move(project));
}
