#include "HostApplication.h"

#include <utility>

void HostApplication::open(std::unique_ptr<HeadlessHost> project) {
  before_ = std::exchange(open_, std::move(project));
}
