#include "ProjectText.h"

#include <algorithm>
#include <array>

#include "ModelText.h"
#include "StoredFile.h"
#include "files/OSFile.h"
#include "model/PRJNotes.h"

using zynscript::XMLError;
using zynscript::XMLNode;

namespace {

// Of the format; a file of any other one is refused. New types and fields need no new version: a release that does not
// have them refuses the file, too, and names them.
constexpr int projectVersion = 2;

// Goes on to the end of the first tag, or of what was read. The texts of a tag stand between quotes of either kind, and
// may have a ">" of their own.
class EndOfTag {
 public:
  bool findIn(std::string_view text) {
    for (; place < text.size() && (quote_ != 0 || text[place] != '>'); ++place) {
      const char letter = text[place];
      if (quote_ != 0 ? letter == quote_ : letter == '"' || letter == '\'') quote_ = quote_ != 0 ? '\0' : letter;
    }
    return place < text.size();
  }

  std::size_t place = 0;

 private:
  char quote_ = 0;  // of the text that it is in
};

}  // namespace

XMLNode writeProject(const ProjectHead& head, Project& project) {
  XMLNode stored("project");
  stored.addAttribute("version", projectVersion);
  stored.addAttribute("serial", project.getSerial().makeString());
  stored.addAttribute("name", project.getName());
  stored.addAttribute("title", head.title);
  stored.addAttribute("notes", head.notes);
  stored.addAttribute("category", head.category);

  ModelWriter writer(project);
  // First what others use, so that all attributes of a type keep their order.
  for (const uint32_t type : {AttributeType::surface, AttributeType::transient}) {
    for (PRJProperty* const attribute : project.attributeLibrary.all(type)) writer.add(*attribute);
  }
  for (const AttributeRule& rule : attributeRules) {
    for (PRJProperty* const attribute : project.attributeLibrary.all(rule.type)) writer.add(*attribute);
  }
  std::vector<PRJGroup*> groups;
  for (std::size_t kind = 0; kind < std::size(groupKeys); ++kind) {
    std::ranges::copy(project.groups.list(static_cast<GroupKind>(kind)), std::back_inserter(groups));
  }
  std::ranges::sort(groups, {}, &PRJGroup::groupNumber);
  for (const PRJGroup* const group : groups) writer.add(*group);
  writer.addRoot(*project.geometricModel.getRootAssembly(), "root");
  writer.addRoot(*project.geometricModel.getSystemAssembly(), "system");
  writer.addSettings();
  writer.moveInto(stored);
  return stored;
}

ProjectHead readHead(const XMLNode& stored) {
  int written = 0;
  if (stored.getName() != "project" || !stored.getAttribute("version", written)) {
    throw XMLError(stored.line, "this is no project");
  }
  if (written != projectVersion) throw XMLError(stored.line, "another release has written this project");
  ProjectHead head;
  stored.getAttribute("title", head.title);
  stored.getAttribute("notes", head.notes);
  stored.getAttribute("category", head.category);
  return head;
}

ProjectHead readHeadOf(const std::string& path) {
  OSFile file(path);
  if (!file.isRegularFile() || !file.open(FileMode::read)) throw XMLError(0, "the file cannot be read");
  std::string text;
  std::array<char, 4096> part;
  EndOfTag end;
  while (!end.findIn(text)) {
    const std::size_t count = file.read(part.data(), part.size());
    if (count == 0) throw XMLError(0, "this is no project");
    text.append(part.data(), count);
  }
  text.resize(end.place);
  return readHead(zynscript::readXML(text + (text.ends_with('/') ? ">" : "/>")));
}

void readProject(const XMLNode& stored, Project& project) {
  const ProjectHead head = readHead(stored);
  std::string serial, name;  // which files of older releases do not have
  if (stored.getAttribute("serial", serial) && !ZYNSerial(serial).isInvalid()) project.setSerial(ZYNSerial(serial));
  if (stored.getAttribute("name", name)) project.setName(name.c_str());
  project.projectData.setTitle(head.title);
  if (!head.notes.empty()) project.setNotes(std::make_unique<PRJNotes>(head.notes));
  ModelReader reader(project, ModelReader::Purpose::restore);
  reader.readEntities(stored);
  reader.readRoot(stored, "root", *project.geometricModel.getRootAssembly());
  reader.readRoot(stored, "system", *project.geometricModel.getSystemAssembly());
  reader.readSettings(stored);
  refuseUnread(stored, {"attribute", "group"},
               std::array{stored.getChild("root"), stored.getChild("system"), stored.getChild("settings")});
  reader.keep();
  project.refreshSolvedVariables();
}
