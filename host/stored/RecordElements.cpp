/*
 * Turns plain records into XML elements and back, led by a RecordLayout that names the fields and
 * holds the bytes of an initial record. The writer leaves out fields that are still initial; the
 * reader lays down the initial bytes first and sets over them what the element has, so both
 * directions need the same layout. References pass through callbacks, use_ when writing and
 * entities_ when reading. The reader notes in read_ each child that it has taken, so finish makes
 * sense only after all records and tables were exchanged.
 */
#include "RecordElements.h"

#include <algorithm>
#include <charconv>

#include "attributes/PRJProperty.h"

using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

const XMLNode* findTable(const XMLNode& element, std::string_view name) {
  // The first table of that name wins. A second one is not noted in read_, so finish can tell it
  // apart.
  for (const XMLNode* const table : element.getChildren({"table"})) {
    std::string own;
    if (table->getAttribute("name", own) && own == name) return table;
  }
  return nullptr;
}

}  // namespace

// Writing

void RecordWriter::exchangeRecord(std::string_view name, const RecordLayout& layout, void* record) {
  writeFields(element_.addChild(XMLNode(name)), layout, static_cast<const std::byte*>(record));
}

void RecordWriter::write(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows) {
  if (rows.empty()) return;
  XMLNode& table = element_.addChild(XMLNode("table"));
  table.addAttribute("name", name);
  // The rows lie one behind the other, so the size of the initial record is the step: with 16
  // bytes each, 48 bytes give rows at 0, 16 and 32.
  for (std::size_t at = 0; at < rows.size(); at += layout.initial.size()) {
    XMLNode& row = table.addChild(XMLNode("row"));
    // Only the first field is looked at for an identity. Its name has to go out here, because
    // writeFields skips identities.
    if (!layout.fields.empty() && layout.fields.front().isIdentity()) {
      const auto identity = std::get<EntityRecord>(layout.get(layout.fields.front(), &rows[at]));
      if (!identity.getName().empty()) row.addAttribute("name", identity.getName());
    }
    writeFields(row, layout, &rows[at]);
  }
}

void RecordWriter::writeFields(XMLNode& element, const RecordLayout& layout, const std::byte* record) {
  for (const RecordLayout::Field& field : layout.fields) {
    if (field.isIdentity() || layout.isInitial(field, record)) continue;
    std::visit(
        [&](const auto& value) {
          if constexpr (std::is_same_v<decltype(value), const EntityRecord&>) {
            // An attribute goes out as the serial that use_ answers, which need not be the one in
            // the record. Anything else keeps its own serial, with its name after a blank, which
            // readReference splits again.
            const std::optional<ZYNSerial> attribute = use_(value);
            const ZYNSerial serial = attribute.value_or(value.serial);
            std::string text = serial.isInvalid() ? "" : serial.makeString();
            if (!attribute && !value.getName().empty()) text.append(1, ' ').append(value.getName());
            element.addAttribute(field.name, text);
          } else if constexpr (std::is_same_v<decltype(value), const zynserial&>) {
            element.addAttribute(field.name, ZYNSerial(value).makeString());
          } else {
            element.addAttribute(field.name, value);
          }
        },
        layout.get(field, record));
  }
}

void RecordWriter::refuse(std::string_view name) {
  throw XMLError(0, '"' + std::string(name) + "\" cannot be written");
}

// Reading

void RecordReader::exchangeRecord(std::string_view name, const RecordLayout& layout, void* record) {
  const XMLNode* const child = element_.getChild(name);
  if (!child) throw XMLError(element_.line, "no element \"" + std::string(name) + '"');
  read_.push_back(child);
  // Fields that the element does not mention get their initial values from this; without it they
  // would keep what the caller's record held before.
  std::ranges::copy(layout.initial, static_cast<std::byte*>(record));
  readFields(*child, layout, static_cast<std::byte*>(record));
}

std::vector<std::byte> RecordReader::read(std::string_view name, const RecordLayout& layout) {
  const XMLNode* const table = findTable(element_, name);
  if (!table) return {};
  read_.push_back(table);
  // After this all children are rows, so their count below is the number of records.
  refuseUnread(*table, {"row"});
  const std::size_t size = layout.initial.size();
  std::vector<std::byte> rows(table->getChildren().size() * size);
  for (std::size_t i = 0; i < table->getChildren().size(); ++i) {
    std::ranges::copy(layout.initial, &rows[i * size]);
    readFields(table->getChildren()[i], layout, &rows[i * size]);
  }
  return rows;
}

void RecordReader::readFields(const XMLNode& element, const RecordLayout& layout, std::byte* record) {
  refuseUnread(element, {});
  const RecordLayout::Field& first = layout.fields.front();
  for (const auto& [name, text, isUTF8] : element.getAttributes()) {
    // This comes before the search for fields: where the layout starts with an identity, "name" is
    // always that of the row.
    if (first.isIdentity() && name == "name") {
      EntityRecord identity;
      identity.setName(text);
      layout.set(first, record, identity);
      continue;
    }
    const auto field = std::ranges::find(layout.fields, name, &RecordLayout::Field::name);
    if (field == layout.fields.end()) refuseUnknown(element, "there is no field \"" + name + '"');
    // Fetched for its type as well: the variant already holds the alternative that belongs to the
    // field, and the visit picks the readInto for it.
    RecordLayout::Value value = layout.get(*field, record);
    const bool isRead = !isUTF8 && std::visit([&](auto& own) { return readInto(own, text); }, value);
    if (!isRead) throw XMLError(element.line, '"' + name + "\" cannot be \"" + text + '"');
    layout.set(*field, record, value);
  }
}

template <class T>
bool RecordReader::readInto(T& value, const std::string& text) {
  if constexpr (std::is_same_v<T, EntityRecord>) {
    return value = readReference(text), true;
  } else if constexpr (std::is_same_v<T, zynserial>) {
    return value = readReference(text).serial, true;
  } else if constexpr (std::is_floating_point_v<T>) {  // also what is no finite number
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text has to be used up: "0.5" passes, but "0.5 mm" stops at the blank and is
    // refused, as is an empty text.
    return error == std::errc() && end == text.data() + text.size();
  } else {
    return zynscript::readValue(text, value);
  }
}

// "serial", or "serial name" of what is no attribute.
EntityRecord RecordReader::readReference(const std::string& text) {
  // A serial has a fixed length, so a name starts one character behind it, past the blank.
  const ZYNSerial serial(std::string_view(text).substr(0, ZYNSerial::textLength));
  EntityRecord identity{serial};
  if (text.size() > ZYNSerial::textLength) identity.setName(std::string_view(text).substr(ZYNSerial::textLength + 1));
  if (serial.isInvalid()) return identity;
  if (Interface::IProperty* const attribute = entities_.findAttribute(serial)) {
    identity = attribute->entity().getIdentity();
    // Noted under the serial that the attribute has in the project, which can differ from that in
    // the file, since the record now carries this one and find looks it up.
    found_[ZYNSerial(identity.serial)] = &attribute->entity();
  } else {
    // An object gets only its serial translated. It is not put into found_, so find answers null
    // for it.
    identity.serial = entities_.findObject(serial);
  }
  return identity;
}

PRJEntity* RecordReader::find(const EntityRecord& identity) const {
  const auto found = found_.find(ZYNSerial(identity.serial));
  return found == found_.end() ? nullptr : found->second;
}

void RecordReader::refuse(std::string_view name) {
  const XMLNode* const table = findTable(element_, name);
  throw XMLError(table ? table->line : element_.line, "these rows are no \"" + std::string(name) + '"');
}
