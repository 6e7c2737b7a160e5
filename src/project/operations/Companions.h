// Attributes and groups that came into the project along with a change: the typical material of a new part, its group,
// copies of what an object had in the smart assembly that it has left. They go after the change is taken back, each
// unless something uses it by then, and return before it is done again. So whoever keeps a change keeps these with it,
// and need not know which kinds of things there are. Attributes that users delete are kept so, too.
#pragma once

#include <memory>
#include <set>
#include <unordered_map>
#include <utility>
#include <vector>

#include "model/ObjectRegistry.h"
#include "project/operations/DetachedObject.h"

// Hears which attributes and groups join the project while it lives, by their numbers.
class Newcomers final : private TreeWatcher {
 public:
  explicit Newcomers(Project& project) : TreeWatcher(project.objects), model_(project.objects) {}
  std::set<unsigned> numbers;

 private:
  void join(PRJEntity& thing) override { numbers.insert(model_.numberOf(thing.getSerial())); }
  const ObjectRegistry& model_;
};

// Of each thing what came along with it, all by their numbers.
using CompanionsOfThings = std::unordered_map<unsigned, std::set<unsigned>>;

class Companions {
 public:
  Companions() = default;
  explicit Companions(std::set<unsigned> numbers) : all(std::move(numbers)) {}

  void addThoseOf(unsigned thing, const CompanionsOfThings& known);
  bool areOut() const { return areOut_; }
  void takeOut(Project& project);
  void bringBack(Project& project);

  std::set<unsigned> all;  // by number

 private:
  bool areOut_ = false;
  std::vector<std::unique_ptr<PRJGroup>> groups_;  // while they are out, as are the attributes
  std::vector<std::pair<std::unique_ptr<PRJProperty>, HeldAttachments>> attributes_;
};
