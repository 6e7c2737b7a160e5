// The entities of one kind, one for each solver variable that has any, in the order in which they came.
#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <string_view>
#include <utility>
#include <vector>

#include "records/RecordExchange.h"

template <class Entity>
class VariableEntities {
 public:
  Entity* find(uint32_t code) {
    for (Entity& entity : entities_) {
      if (entity.getVariableId() == code) return &entity;
    }
    return nullptr;
  }
  const Entity* find(uint32_t code) const { return const_cast<VariableEntities*>(this)->find(code); }

  // That of the record's variable, which is made from the record when there is none.
  template <class Record, class... Context>
  Entity& findOrAdd(const Record& record, Context&&... context) {
    Entity* const found = find(record.variableId);
    return found ? *found : add(record, std::forward<Context>(context)...);
  }
  // Gives the variable's entity the values of the record.
  template <class Record, class... Context>
  void set(const Record& record, Context&&... context) {
    if (Entity* const found = find(record.variableId)) {
      found->setRecord(record);
    } else {
      add(record, std::forward<Context>(context)...);
    }
  }
  template <class... Arguments>
  Entity& add(Arguments&&... arguments) {
    return entities_.emplace_back(std::forward<Arguments>(arguments)...);
  }

  // As a list of their records, in their order.
  template <class Record, class... Context>
  void exchangeRecords(RecordExchange& x, std::string_view name, Context&&... context) {
    x(
        name,
        [this] {
          std::vector<Record> rows;
          for (const Entity& entity : entities_) entity.getRecord(rows.emplace_back());
          return rows;
        },
        [&](const std::vector<Record>& rows) {
          entities_.clear();
          for (const Record& row : rows) add(row, context...);
        });
  }
  // The same of a list in which whoever needs an entity makes it as `init(record, code)` says: one that is still so
  // tells nothing, and has no row.
  template <class Record, class Init, class... Context>
  void exchangeChanged(RecordExchange& x, std::string_view name, Init init, Context&&... context) {
    const auto initialOf = [&init](uint32_t code) {
      Record record;
      init(record, code);
      return record;
    };
    x(
        name,
        [&] {
          std::vector<Record> rows;
          for (const Entity& entity : entities_) {
            if (!isSame(entity.getRecord(rows.emplace_back()), initialOf(entity.getVariableId()))) continue;
            rows.pop_back();
          }
          return rows;
        },
        [&](const std::vector<Record>& rows) {
          std::vector<Record> all;
          for (const Entity& entity : entities_) all.push_back(initialOf(entity.getVariableId()));
          for (const Record& row : rows) {
            const auto known = std::ranges::find(all, row.variableId, &Record::variableId);
            known == all.end() ? all.push_back(row) : static_cast<void>(*known = row);
          }
          entities_.clear();
          for (const Record& row : all) add(row, context...);
        });
  }

  bool empty() const { return entities_.empty(); }
  auto begin() { return entities_.begin(); }
  auto end() { return entities_.end(); }
  auto begin() const { return entities_.begin(); }
  auto end() const { return entities_.end(); }
  template <class Condition>
  void eraseIf(Condition condition) {
    std::erase_if(entities_, condition);
  }

 private:
  template <class Record>
  static bool isSame(const Record& a, const Record& b) {
    const RecordLayout& layout = RecordLayout::of<Record>();
    return std::ranges::all_of(layout.fields, [&](const RecordLayout::Field& field) {
      return field.isIdentity() || layout.isSame(field, &a, &b);
    });
  }

  std::deque<Entity> entities_;  // which stay where they are when another one comes
};
