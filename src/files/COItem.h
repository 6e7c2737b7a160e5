// The tree in which preferences, units and product settings are kept: composites hold named items in order, attributes
// hold one value as text. Values are addressed by dotted paths relative to a composite:
//
//   if (!root.exists("Preferences.CoordType")) root.create("Preferences.CoordType");
//   root.set("Preferences.CoordType", 1);
//
// A tree is owned by whoever read or made its top item. The first item in depth-first order that a path spells wins.
#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class COAttribute;
class COComposite;

class COItem {
 public:
  // An item may stand inside this many composites.
  static constexpr int maxDepth = 127;
  enum Kind { composite, attribute };

  // Null for any other kind.
  static std::unique_ptr<COItem> makeItem(int kind);

  COItem(const COItem&) = delete;
  COItem& operator=(const COItem&) = delete;
  virtual ~COItem() = default;

  const std::string& getName() const { return name_; }
  void setName(std::string_view name) { name_ = name.substr(0, name.find('\0')); }
  COComposite* getParent() const { return parent_; }
  // Its own name after those of all items that hold it, joined by dots.
  std::string getPath() const;
  int getDepth() const;

  virtual bool isComposite() const { return false; }
  bool isOther() const { return false; }

  // First to last; std::views::reverse gives them last to first. An attribute has none.
  virtual std::span<const std::unique_ptr<COItem>> children() const { return {}; }
  int getChildCount() const { return static_cast<int>(children().size()); }
  COItem* getChild(int index) const;  // counted from 1; null when there is none
  // All items below this one, depth first, each before its own children.
  std::vector<COItem*> descendants() const;

  COItem* find(std::string_view path) const;
  bool exists(std::string_view path) const { return find(path) != nullptr; }
  // Makes what is missing of the path, an attribute at its end: behind a final dot one without a name. A path that runs
  // through an attribute makes nothing.
  virtual bool create(std::string_view path);

  // The value of the attribute at the path. False, and nothing changes, when no attribute is there. A text that is no
  // number reads as 0; only "True" is true.
  template <typename T>
  bool get(std::string_view path, T& value) const;
  template <typename T>
  bool set(std::string_view path, const T& value);

  bool getBool(std::string_view path, bool& value) const { return get(path, value); }
  bool getDouble(std::string_view path, double& value) const { return get(path, value); }
  bool getFloat(std::string_view path, float& value) const { return get(path, value); }
  bool getInt(std::string_view path, std::int32_t& value) const { return get(path, value); }
  bool getShort(std::string_view path, std::int16_t& value) const { return get(path, value); }
  bool getString(std::string_view path, std::string& value) const { return get(path, value); }
  bool setBool(std::string_view path, bool value) { return set(path, value); }
  bool setDouble(std::string_view path, double value) { return set(path, value); }
  bool setFloat(std::string_view path, float value) { return set(path, value); }
  bool setInt(std::string_view path, std::int32_t value) { return set(path, value); }
  bool setShort(std::string_view path, std::int16_t value) { return set(path, value); }
  bool setString(std::string_view path, std::string_view value) { return set(path, value); }

 protected:
  COItem() = default;

 private:
  friend class COComposite;
  COAttribute* findAttribute(std::string_view path) const;

  std::string name_;
  COComposite* parent_ = nullptr;
};

class COComposite final : public COItem {
 public:
  bool isComposite() const override { return true; }
  std::span<const std::unique_ptr<COItem>> children() const override { return children_; }
  bool create(std::string_view path) override;

  COItem& addChild(std::unique_ptr<COItem> child);
  std::unique_ptr<COItem> removeChild(const COItem& child);  // null when it is not there

 private:
  std::vector<std::unique_ptr<COItem>> children_;
};

class COAttribute final : public COItem {
 public:
  const std::string& getValue() const { return value_; }
  void setValue(std::string_view value) { value_ = value.substr(0, value.find('\0')); }

  void read(bool& value) const { value = value_ == "True"; }
  void read(double& value) const;
  void read(float& value) const;
  void read(std::int32_t& value) const;
  void read(std::int16_t& value) const;
  void read(std::string& value) const { value = value_; }

  void write(std::same_as<bool> auto value) { value_ = value ? "True" : "False"; }
  void write(double value);  // sixteen digits
  void write(float value);   // eight digits
  void write(std::int32_t value) { value_ = std::to_string(value); }
  void write(std::string_view value) { setValue(value); }

 private:
  std::string value_ = "Undefined";
};

template <typename T>
bool COItem::get(std::string_view path, T& value) const {
  const COAttribute* const attribute = findAttribute(path);
  if (attribute) attribute->read(value);
  return attribute != nullptr;
}

template <typename T>
bool COItem::set(std::string_view path, const T& value) {
  COAttribute* const attribute = findAttribute(path);
  if (attribute) attribute->write(value);
  return attribute != nullptr;
}
