#include "files/COItem.h"

#include <algorithm>
#include <iomanip>
#include <limits>
#include <locale>
#include <sstream>

#include "files/NumberText.h"

namespace {

void collectDescendants(const COItem& item, std::vector<COItem*>& found) {
  for (const auto& child : item.children()) {
    found.push_back(child.get());
    collectDescendants(*child, found);
  }
}

std::string withDigits(double value, int digits) {
  std::ostringstream text;
  text.imbue(std::locale::classic());
  text << std::showpoint << std::setprecision(digits) << value;
  return text.str();
}

}  // namespace

std::unique_ptr<COItem> COItem::makeItem(int kind) {
  switch (kind) {
    case composite:
      return std::make_unique<COComposite>();
    case attribute:
      return std::make_unique<COAttribute>();
    default:
      return nullptr;
  }
}

std::string COItem::getPath() const { return parent_ ? parent_->getPath() + "." + name_ : name_; }

int COItem::getDepth() const { return parent_ ? parent_->getDepth() + 1 : 0; }

COItem* COItem::getChild(int index) const {
  return index >= 1 && index <= getChildCount() ? children()[index - 1].get() : nullptr;
}

std::vector<COItem*> COItem::descendants() const {
  std::vector<COItem*> found;
  collectDescendants(*this, found);
  return found;
}

// Names may hold dots themselves, so each child's whole name is compared with the head of the path.
COItem* COItem::find(std::string_view path) const {
  for (const auto& child : children()) {
    if (!path.starts_with(child->name_)) continue;
    const std::string_view rest = path.substr(child->name_.size());
    if (rest.empty()) return child.get();
    if (rest[0] != '.') continue;
    if (COItem* const found = child->find(rest.substr(1))) return found;
  }
  return nullptr;
}

COAttribute* COItem::findAttribute(std::string_view path) const { return dynamic_cast<COAttribute*>(find(path)); }

bool COItem::create(std::string_view) { return false; }

bool COComposite::create(std::string_view path) {
  if (getDepth() + 1 + std::count(path.begin(), path.end(), '.') > maxDepth) return false;

  const std::size_t dot = path.find('.');
  const std::string_view name = path.substr(0, dot);
  const bool isLast = dot == path.npos;
  const auto found =
      std::ranges::find(children_, name, [](const auto& child) { return std::string_view(child->getName()); });
  COItem* child = found == children_.end() ? nullptr : found->get();
  if (!child) {
    child = &addChild(makeItem(isLast ? attribute : composite));
    child->setName(name);
  }
  return isLast || child->create(path.substr(dot + 1));
}

COItem& COComposite::addChild(std::unique_ptr<COItem> child) {
  child->parent_ = this;
  return *children_.emplace_back(std::move(child));
}

std::unique_ptr<COItem> COComposite::removeChild(const COItem& child) {
  const auto found = std::ranges::find(children_, &child, [](const auto& each) { return each.get(); });
  if (found == children_.end()) return nullptr;
  std::unique_ptr<COItem> removed = std::move(*found);
  children_.erase(found);
  removed->parent_ = nullptr;
  return removed;
}

void COAttribute::read(double& value) const { value = leadingDouble(value_).value_or(0); }

void COAttribute::read(float& value) const { value = static_cast<float>(leadingDouble(value_).value_or(0)); }

void COAttribute::read(std::int32_t& value) const {
  using Limits = std::numeric_limits<std::int32_t>;
  const std::int64_t read = leadingInteger(value_).value_or(0);
  value = read >= Limits::min() && read <= Limits::max() ? static_cast<std::int32_t>(read) : 0;
}

void COAttribute::read(std::int16_t& value) const {
  std::int32_t wide = 0;
  read(wide);
  value = static_cast<std::int16_t>(wide);
}

void COAttribute::write(double value) { value_ = withDigits(value, 16); }

void COAttribute::write(float value) { value_ = withDigits(value, 8); }
