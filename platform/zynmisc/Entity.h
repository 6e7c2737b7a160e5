// The base of what the application registers under a name.
#pragma once

#include <string>
#include <utility>

namespace zynmisc {

class Entity {
 public:
  explicit Entity(std::string name) : name_(std::move(name)) {}
  Entity(const Entity&) = delete;
  Entity& operator=(const Entity&) = delete;
  virtual ~Entity() = default;

  const std::string& getName() const { return name_; }

 private:
  std::string name_;
};

}  // namespace zynmisc
