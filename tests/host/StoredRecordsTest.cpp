// What the model holds is stored, whatever sheets show of it: every object, attribute and block of settings that there
// is, with values that no new one has.
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <functional>
#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "EveryObject.h"
#include "attributes/PRJFluidP.h"
#include "attributes/PRJTransientP.h"
#include "geometry/PRJOverAll.h"
#include "host/HeadlessHost.h"
#include "host/stored/ProjectText.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/PartTypes.h"
#include "support/TemporaryDirectory.h"
#include "support/TextFile.h"

namespace {

// Gives the fields of records other values than they have, and holders two rows for each of their lists.
class Filler final : public RecordExchange {
 public:
  explicit Filler(Project& project) : project_(project) {}

  void fill(const RecordLayout& layout, void* record, uint32_t row = 0) {
    for (const RecordLayout::Field& field : layout.fields) {
      // Identities stay as they are, since the tests find entities again by the name "Own" or by
      // their serial.
      if (field.isIdentity()) continue;
      RecordLayout::Value value = layout.get(field, record);
      // The variant holds a copy, which is changed in place and then set. The row goes into most
      // values, so that two rows of a list can be told apart.
      std::visit([&](auto& own) { own = another(own, field.name, row); }, value);
      layout.set(field, record, value);
    }
  }
  // Whatever identity a record asks for, it gets the attribute "Own" of that type. So these have
  // to be in the library before anything is filled.
  FindAttribute finder() const {
    return
        [this](const EntityRecord&, uint32_t type) { return project_.attributeLibrary.list(type).findByName("Own"); };
  }

  // Holders that exchange their records with this one take the rows that read gives them.
  bool isReading() const override { return true; }
  PRJEntity* find(const EntityRecord& identity) const override {
    // The name is the one that another() made from the field: a reference in a field "fluid" gets
    // the fluid, and one in a field of another name the transient.
    const bool isFluid = identity.getName() == "fluid";
    return project_.attributeLibrary.list(isFluid ? AttributeType::fluid : AttributeType::transient).findByName("Own");
  }

 private:
  template <class T>
  T another(const T& value, const std::string& name, uint32_t row) const {
    if constexpr (std::is_same_v<T, EntityRecord>) {
      EntityRecord named{{{1, 2, 3, 4}}};
      // Keeps what follows the last dot: "a.fluid" gives "fluid". Without a dot rfind gives npos,
      // and npos + 1 is 0, so the whole name stays.
      named.setName(name.substr(name.rfind('.') + 1));
      return named;
    } else if constexpr (std::is_same_v<T, zynserial>) {
      return {{5, 6, 7, row}};
    } else if constexpr (std::is_same_v<T, std::string>) {
      return "Text";
    } else if constexpr (std::is_floating_point_v<T>) {
      // From 0 the first row gets 1.25 and the second 2.25. Both are exact in binary, so a
      // difference after reading is not one of rounding here.
      return value + static_cast<T>(1.25 + row);
    } else if constexpr (std::is_same_v<T, uint8_t> || std::is_same_v<T, bool>) {
      // A flag is turned over instead of counted up: a bool that is true would still be true after
      // adding 1.
      return value == 0;
    } else {
      return value + 1 + row;
    }
  }
  std::vector<std::byte> read(std::string_view, const RecordLayout& layout) override {
    std::vector<std::byte> rows;
    for (uint32_t row = 0; row < 2; ++row) {
      rows.insert(rows.end(), layout.initial.begin(), layout.initial.end());
      // The address is taken after the insertion, which may have moved the rows. The second row
      // starts one record size further on.
      fill(layout, &rows[row * layout.initial.size()], row);
    }
    return rows;
  }
  void write(std::string_view, const RecordLayout&, std::span<const std::byte>) override {}
  // The failure names what was refused, and the exception keeps the holder from going on with it.
  void refuse(std::string_view name) override {
    ADD_FAILURE() << name;
    throw std::runtime_error("refused");
  }

  Project& project_;
};

// Lists the fields that differ from those of a new record.
class Lister final : public RecordExchange {
 public:
  // The key is the record's name, a dot and the field's name, so two listers can be compared as a
  // whole and a difference shows its field.
  std::map<std::string, std::string> changed;
  std::size_t fields = 0;

  void add(std::string_view name, const RecordLayout& layout, const void* record) {
    for (const RecordLayout::Field& field : layout.fields) {
      if (field.name.starts_with("unused")) continue;
      // Counted before identities and unchanged fields are passed over, as the tests compare this
      // number with that of the changed ones.
      ++fields;
      if (field.isIdentity() || layout.isInitial(field, record)) continue;
      changed[std::string(name) + '.' + field.name] =
          std::visit([](const auto& own) { return textOf(own); }, layout.get(field, record));
    }
  }
  bool isReading() const override { return false; }
  PRJEntity* find(const EntityRecord&) const override { return nullptr; }

 private:
  template <class T>
  static std::string textOf(const T& value) {
    if constexpr (std::is_same_v<T, EntityRecord>) {
      // Both parts count here: a reference that kept its name but got another serial is a
      // difference.
      return ZYNSerial(value.serial).makeString() + std::string(value.getName());
    } else if constexpr (std::is_same_v<T, zynserial>) {
      return ZYNSerial(value).makeString();
    } else {
      return zynscript::textOf(value);
    }
  }
  std::vector<std::byte> read(std::string_view, const RecordLayout&) override { return {}; }
  void write(std::string_view name, const RecordLayout& layout, std::span<const std::byte> rows) override {
    // Rows lie one behind the other, each as long as the initial record. The index goes into the
    // name, so the second row of "a" is listed as "a1".
    for (std::size_t at = 0; at < rows.size(); at += layout.initial.size()) {
      add(std::string(name) + std::to_string(at / layout.initial.size()), layout, &rows[at]);
    }
  }
  void refuse(std::string_view) override { throw std::runtime_error("refused"); }
};

Lister recordsOf(PRJTransfObj& object) {
  Lister all;
  // A part type without a getter has no record to list, but the object can still have lists to
  // exchange.
  if (const PartType* const part = findPartType(object.getTypeCode()); part && part->get) {
    PartRecord record;
    part->get(object, record);
    all.add("part", part->getLayout(), record.data());
  }
  object.exchangeRecords(all);
  // These three are asked of the object itself and added by hand, whether they are as in a new
  // object or not.
  all.changed["state"] = std::to_string(object.state.deactivated) + ' ' + std::to_string(object.state.transparency) +
                         ' ' + std::to_string(object.getAvailabilityMask());
  return all;
}

// The type code has to be one that findAttributeClass knows, as its result is used unchecked.
// Where this is not given, as in describe, it is asked first.
Lister recordsOf(PRJProperty& attribute) {
  Lister all;
  TypedAttributeRecord record;
  attribute.fillRecord(record);
  all.add("record", findAttributeClass(attribute.getTypeCode())->getLayout(), record.data());
  attribute.exchangeRecords(all);
  return all;
}

// Another program, which runs as another product. It opens the project that it is given, and hands back what it stores
// of it.
class OtherProduct {
 public:
  OtherProduct() {  // before this program has asked for its own
    if (pipe(there_) != 0 || pipe(back_) != 0) throw std::runtime_error("no pipes");
    child_ = fork();
    if (child_ != 0) return;
    // The child has a copy of the writing end too. While that is open, reading would never come to
    // an end.
    close(there_[1]);
    unsetenv("ZYNPRODUCTCONFIG");
    const std::string text = readAll(there_[0]);
    try {
      // The text is empty when the test ended without calling reopen. Then there is nothing to
      // answer.
      if (!text.empty()) writeAll(back_[1], storedAgain(text));
    } catch (const std::exception& error) {
      // The message goes back in place of the project, so the comparison in the test fails and
      // shows it.
      writeAll(back_[1], error.what());
    }
    // Leaves at once, without running what the parent had set up for its own exit. The child must
    // not go on into the tests.
    _exit(0);
  }
  // In a test that never calls reopen, the child still waits for text. Closing the pipe ends its
  // reading, without which waitpid would not return.
  ~OtherProduct() {
    close(there_[1]);
    waitpid(child_, nullptr, 0);
  }

  // Can be called once, as it closes the pipe. The child answers only after it has read to the
  // end, so the writing end is closed before reading here. This program's own copy of the
  // answering end has to go as well, or readAll would wait for it.
  std::string reopen(const std::string& text) {
    writeAll(there_[1], text);
    close(there_[1]);
    close(back_[1]);
    return readAll(back_[0]);
  }
  static std::string storedAgain(const std::string& text) {
    HeadlessHost host(zynscript::readXML(text));
    // The head is empty, as in StoredRecords::stored, so that the two texts can be equal.
    return zynscript::writeXML(writeProject({}, host.project));
  }

 private:
  static std::string readAll(int from) {
    std::string text;
    char part[4096];
    for (ssize_t size; (size = read(from, part, sizeof part)) > 0;) text.append(part, static_cast<std::size_t>(size));
    return text;
  }
  static void writeAll(int to, std::string_view text) {
    // A pipe may take less than it is offered. What went is cut off the front, and the rest is
    // offered again.
    while (!text.empty())
      text.remove_prefix(static_cast<std::size_t>(std::max<ssize_t>(write(to, text.data(), text.size()), 0)));
  }

  int there_[2]{}, back_[2]{};
  pid_t child_ = 0;
};

class StoredRecords : public testing::Test {
 protected:
  void SetUp() override {
    Filler filler(host.project);
    // All attributes are there before the first is filled, since filling lets them refer to each
    // other by the name "Own".
    for (const AttributeClass& type : getAttributeClasses()) {
      host.project.attributeLibrary.add(type.make(type.makeRecord("Own", nullptr), {}));
    }
    for (const AttributeClass& type : getAttributeClasses()) {
      PRJProperty& attribute = *host.project.attributeLibrary.list(type.type).findByName("Own");
      TypedAttributeRecord record = type.makeRecord("Own", nullptr);
      filler.fill(type.getLayout(), record.data());
      type.set(attribute, record, filler.finder());
      attribute.exchangeRecords(filler);
    }
    makeEveryObject(host.project, *host.project.geometricModel.getRootAssembly(),
                    [this](PRJTransfObj& object) { fill(object); });
    // The settings of the project itself are filled last, through the same exchange as the lists
    // of objects and attributes.
    host.project.exchangeRecords(filler);
    host.project.refreshSolvedVariables();
  }

  void fill(PRJTransfObj& object) {
    Filler filler(host.project);
    if (const PartType* const part = findPartType(object.getTypeCode()); part && part->get) {
      PartRecord own;
      part->get(object, own);
      filler.fill(part->getLayout(), own.data());
      // The record gets the identity of its object before it is set, so the object can still be
      // found by its serial.
      own.set(object.getIdentity());
      part->set(object, own, filler.finder());
    }
    object.exchangeRecords(filler);
    // These are set by hand, since they are no fields that the filler comes by. In the transform,
    // 0.1 has no exact binary form and 1e9 is far larger, so a digit lost in the text would show.
    object.state.deactivated = 1;
    object.state.transparency = 0.25;
    object.setRelativeTransform(Transform3D::makeRotation(3, 30) * Transform3D::makeTranslation({1, 0.1, 1e9}));
  }

  std::string stored(Project& project) { return zynscript::writeXML(writeProject({}, project)); }

  // Has to stay the first member: its constructor forks, and the child must not get a copy of a
  // host that was already made.
  OtherProduct other;
  // Held by a pointer so that a test can end the project early. After a reset, the reference below
  // must not be used.
  std::unique_ptr<HeadlessHost> own = std::make_unique<HeadlessHost>();
  HeadlessHost& host = *own;
};

TEST_F(StoredRecords, ComeBackAsTheyWere) {
  const std::string text = stored(host.project);
  HeadlessHost again(zynscript::readXML(text));
  for (PRJTransfObj* const object : objectsOf(host.project)) {
    // Serials are stored, so each object is looked up by its own and not by its place in the tree.
    PRJTransfObj* const copy = again.project.objects.find(object->getSerial());
    ASSERT_TRUE(copy) << object->getName();
    EXPECT_EQ(recordsOf(*object).changed, recordsOf(*copy).changed) << object->getName();
  }
  for (const AttributeClass& type : getAttributeClasses()) {
    const auto find = [&](HeadlessHost& in) { return in.project.attributeLibrary.list(type.type).findByName("Own"); };
    ASSERT_TRUE(find(again)) << type.defaultName;
    const Lister was = recordsOf(*find(host));
    EXPECT_EQ(was.changed, recordsOf(*find(again)).changed) << type.defaultName;
    // Makes sure that the filler did its work, for two records left as new would be equal too. Of
    // 7 fields at least 4 have to differ: 2 * 4 is 8, but 2 * 3 only 6.
    EXPECT_GE(2 * was.changed.size(), was.fields) << type.defaultName;
  }
  Lister was, is;
  host.project.exchangeRecords(was);
  again.project.exchangeRecords(is);
  EXPECT_EQ(was.changed, is.changed);
  EXPECT_GT(2 * was.changed.size(), was.fields);
  // The text also has what the listers do not show, such as the transforms.
  EXPECT_EQ(stored(again.project), text);
  EXPECT_EQ(other.reopen(text), text);
}

// Lists what records begin with, but for what is 0 or empty: a line each.
class Initials final : public RecordExchange {
 public:
  // A set, so that many objects of one type give their line once, and the order does not depend on
  // that of the objects.
  std::set<std::string> lines;

  void add(std::string_view name, const RecordLayout& layout) {
    // A record of zeros stands for "0 or empty": a field in which it equals the initial record is
    // left out of the line.
    const std::vector<std::byte> zeros(layout.initial.size());
    std::string line(name);
    for (const RecordLayout::Field& field : layout.fields) {
      if (field.name.starts_with("unused") || layout.isInitial(field, zeros.data())) continue;
      const auto text = [](const auto& value) {
        using Value = std::remove_cvref_t<decltype(value)>;
        if constexpr (std::is_same_v<Value, EntityRecord>)
          return std::string(value.getName());
        else if constexpr (std::is_same_v<Value, zynserial>)
          return ZYNSerial(value).makeString();
        else
          return zynscript::textOf(value);
      };
      line += ' ' + field.name + '=' + std::visit(text, layout.get(field, layout.initial.data()));
    }
    // A record that begins with nothing but zeros has only its name by now, and gets no line.
    if (line != name) lines.insert(line);
  }
  // The holder's name has to be set before the exchange, which calls write for each list with only
  // the list's own name.
  void addAll(std::string_view holder, auto& entity) {
    holder_ = holder;
    entity.exchangeRecords(*this);
  }
  bool isReading() const override { return false; }
  PRJEntity* find(const EntityRecord&) const override { return nullptr; }

 private:
  std::vector<std::byte> read(std::string_view, const RecordLayout&) override { return {}; }
  // The rows do not matter here, only the layout that they come with. So the values given in SetUp
  // do not show in the lines.
  void write(std::string_view name, const RecordLayout& layout, std::span<const std::byte>) override {
    add(holder_ + '.' + std::string(name), layout);
  }
  void refuse(std::string_view) override { throw std::runtime_error("refused"); }

  std::string holder_;
};

TEST_F(StoredRecords, LeaveOutWhatTheyHaveAlwaysBegunWith) {
  Initials all;
  for (PRJTransfObj* const object : objectsOf(host.project)) {
    const std::string type = geometryTypeOf(object->getTypeCode())->defaultName;
    const PartType* const part = findPartType(object->getTypeCode());
    if (part && part->get) all.add(type, part->getLayout());
    all.addAll(type, *object);
  }
  for (const AttributeClass& type : getAttributeClasses()) {
    all.add(type.defaultName, type.getLayout());
    all.addAll(type.defaultName, *host.project.attributeLibrary.list(type.type).findByName("Own"));
  }
  all.addAll("Project", host.project);
  std::string text;
  for (const std::string& line : all.lines) text += line + '\n';
  EXPECT_EQ(text, readTextFile(std::filesystem::path(getenv("ZYNTESTFILES")) / "stored" / "initial.txt"))
      << "Files have no word of these values, so projects would change with them. What is new gets other ones where it "
         "is made. Only new fields change a line here.";
}

// All that an object is and that hangs on it, on its pieces, and on that in turn.
std::string describe(PRJTransfObj& object) {
  std::ostringstream text;
  const auto list = [&text](const Lister& all) {
    for (const auto& [field, value] : all.changed) text << field << ' ' << value << '\n';
  };
  // A std::function, since it calls itself for what hangs on an attached entity, such as the
  // surface of a material. It ends at an entity that has nothing attached.
  const std::function<void(PRJEntity&)> addAttached = [&](PRJEntity& holder) {
    for (const auto& [kind, face, entity] : holder.attachments().getAll()) {
      auto* const attribute = dynamic_cast<PRJProperty*>(entity);
      // The name of such an attribute is left out of the text, so that another name for it is no
      // difference.
      const bool isOfPart = attribute && attribute->getTypeCode() == PRJProperty::ownedByPart;  // and has any name
      text << kind.text() << ' ' << face.text() << ' ' << (isOfPart ? "" : entity->getName()) << '\n';
      if (attribute && findAttributeClass(attribute->getTypeCode())) list(recordsOf(*attribute));
      addAttached(*entity);
    }
  };
  list(recordsOf(object));
  std::vector<PRJTransfObj*> all{&object};
  object.appendDescendants(all);
  // Of the pieces only the attachments are listed. Their own records are not, other than those of
  // the object itself.
  for (PRJTransfObj* const each : all) addAttached(*each);
  return text.str();
}

// A serial is written as 32 hexadecimal digits. Names and values around it stay.
std::string withoutSerials(const std::string& text) { return std::regex_replace(text, std::regex("[0-9a-f]{32}"), ""); }

TEST_F(StoredRecords, KeepWhatTheyReferToWhenItIsHandedToAnotherProjectAndWhicheverEndsFirst) {
  PRJAssembly& root = *host.project.geometricModel.getRootAssembly();
  for (PRJTransfObj* const object : objectsOf(host.project)) {
    if (!object->getParent()) continue;  // what hangs on the root stays there
    for (const AttributeClass& type : getAttributeClasses()) {
      PRJProperty& attribute = *host.project.attributeLibrary.list(type.type).findByName("Own");
      AttributeAssignment(host.project).attachAttributeObject(*object, attribute);
    }
    // Each object gets into a group of each kind, so that groups have to follow the objects as
    // attributes do.
    for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
      EntityRecord record;
      record.setName("Group");
      host.project.groups.set(*object, static_cast<GroupKind>(kind),
                              host.project.groups.add(static_cast<GroupKind>(kind), record));
    }
  }
  const auto describeAll = [](PRJComposite& in) {
    std::vector<std::string> all;
    for (const auto& object : in.userChildren()) all.push_back(describe(*object));
    return all;
  };
  const std::vector<std::string> was = describeAll(root);
  PRJOverAll& domain = *host.project.getThermalDomain();
  const std::string domainWas = describe(domain);
  EXPECT_TRUE(host.project.getDomainFluid());
  const std::size_t materials = host.project.attributeLibrary.list(AttributeType::material).size();
  {
    // This project ends with the block, while the objects stay in the first one. They have to be
    // the same after that, although the library with their attributes is gone.
    Project brief(Project::Roots::standard);
    AttributeAssignment(brief).takeOverAttributes(host.project);
    EXPECT_EQ(host.project.attributeLibrary.list(AttributeType::material).size(), 0u);
    EXPECT_EQ(brief.attributeLibrary.list(AttributeType::material).size(), materials);
    EXPECT_EQ(describeAll(root), was);
  }
  EXPECT_EQ(describeAll(root), was);
  EXPECT_EQ(describe(domain), domainWas);

  Project next(Project::Roots::standard);
  AttributeAssignment(next).takeOverAttributes(host.project);
  for (const AttributeClass& type : getAttributeClasses()) {  // a file holds both that have one serial
    auto another = type.make(type.makeRecord("Another", nullptr), {});
    // In the library there is now another attribute with the serial of the one that the objects
    // use. The file must still give each object the right one.
    another->setSerial(next.attributeLibrary.list(type.type).findByName("Own")->getSerial());
    host.project.attributeLibrary.add(std::move(another));
  }
  const HeadlessHost opened(writeProject({}, host.project));
  const std::vector<std::string> read = describeAll(*opened.project.geometricModel.getRootAssembly());
  ASSERT_EQ(read.size(), was.size());
  // Two attributes went into the file with one serial, so serials are left out and names and
  // values have to tell them apart.
  for (std::size_t i = 0; i < was.size(); ++i) EXPECT_EQ(withoutSerials(read[i]), withoutSerials(was[i]));
  PRJAssembly& place = *next.geometricModel.getRootAssembly();
  EntityRecord record;
  record.setName("Group");
  // A group of the same name waits in the new project, so that the objects do not come to an empty
  // list.
  next.groups.add(GroupKind::hotAisle, record);
  while (!root.userChildren().empty()) {
    // Taking the first and adding it at the new place keeps the order, on which the comparison by
    // index below relies.
    place.addChild(root.removeChild(*root.userChildren().front()));
  }
  EXPECT_EQ(describeAll(place), was);
  // From here on the first project is gone, and with it what host, root and domain refer to.
  own.reset();
  // Only the number is compared, but describing the objects goes through all their attachments
  // once more, now without the first project.
  EXPECT_EQ(describeAll(place).size(), was.size());
  EXPECT_TRUE(next.groups.find(GroupKind::coldAisle, "Group"));
  // One was there before and one came with the objects: the same name does not make them one.
  EXPECT_EQ(next.groups.count(GroupKind::hotAisle), 2u);
}

TEST_F(StoredRecords, AreLeftByTheRecordsThatTheyHandOut) {
  Project& project = host.project;
  ObjectRecords records(project);
  std::string text;
  for (const bool isSettled :
       {false, true}) {  // the first time, a hole goes back to its wall, and a board gets its heat
    for (PRJTransfObj* const object : objectsOf(project)) {
      ObjectRecord record;
      PartRecord part;
      records.fillGeometryRecord(record, *object);
      // The record goes back just as it was handed out. The second time round, this must leave no
      // trace in the stored text.
      EXPECT_EQ(records.updateObjectBySerial(object->getSerial(), record), 1);
      if (records.getSmartPartRecord(part, *object)) records.setSmartPartRecordBySerial(object->getSerial(), part);
    }
    if (isSettled) {
      // In the first round there is no text to compare with yet. The text of that round is what
      // the second has to match.
      EXPECT_EQ(stored(project), text);
    }
    text = stored(project);
  }
  for (const AttributeClass& type : getAttributeClasses()) {
    if (type.type == AttributeType::transient) continue;  // it starts anew with its lists, which are sent afterwards
    PRJProperty& attribute = *project.attributeLibrary.list(type.type).findByName("Own");
    TypedAttributeRecord record;
    EXPECT_EQ(project.attributes.getAttributeRecord(attribute.getSerial(), type.type, record), 1);
    // The same for attributes: each record is set as it was given, and the text of the whole
    // project shows whether anything else moved.
    project.attributes.setAttributeRecord(attribute.getSerial(), record);
  }
  EXPECT_EQ(stored(project), text);
}

}  // namespace
