/*
 * Runs requests that a host sends as a number with a block of bytes. Apart from the one for
 * keypoints, the record operations each name a family of codes and go through `dispatch`, which
 * finds the row, checks the length, marks the project and calls the row's function. `run` copies
 * the bytes into a typed record, hands its fields to the operation and copies them back, so
 * results can return in the same block. Making an object may take two requests: `rememberPart`
 * leaves a part in the project, and a later `create` uses it when the type fits.
 */
#include "project/operations/NumberedRequests.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

#include "data/TypeSet.h"
#include "geometry/PRJOverAll.h"
#include "gridding/LinesBySettings.h"
#include "project/operations/AttributeAssignment.h"
#include "project/operations/AttributeItems.h"
#include "project/operations/DomainDetails.h"
#include "project/operations/ObjectFactory.h"
#include "project/operations/ObjectPlacement.h"
#include "project/operations/ObjectRecords.h"
#include "project/operations/ObjectTree.h"
#include "project/operations/PartParameters.h"
#include "project/operations/ProjectNotes.h"
#include "project/operations/SettingsRecords.h"
#include "records/ProjectRecord.h"
#include "records/RecordText.h"

namespace {

using Bytes = NumberedRequests::Bytes;
using Translation = const SerialTranslationMap*;

// A row of the table. `length` is the least number of bytes that `run` may rely on; with an
// `itemSize`, the last four bytes of that length hold the number of items that follow.
struct HostRequest {
  uint16_t code;
  std::size_t length;    // without a text or a list that follows
  std::size_t itemSize;  // of such a list; 0: none
  int (*run)(Project& project, Bytes record, Translation translation);
  bool isMarked = true;  // before it runs, as the requests of its family are

  constexpr HostRequest unmarked() const {
    HostRequest request = *this;
    request.isMarked = false;
    return request;
  }
};

// How the arguments of an operation stand in a record: as they are, but a truth value as a word.
template <class T>
struct FieldOf {
  using Type = std::conditional_t<std::is_same_v<std::decay_t<T>, bool>, uint32_t, std::decay_t<T>>;
};

// The operations of a class are called on one that is made for it, or on the part of the project.
template <class Class>
decltype(auto) targetIn(Project& project) {
  if constexpr (std::is_same_v<Class, SolverControls>) {
    // The parentheses make `decltype(auto)` a reference to the project's own solver. Without them
    // the declared type of the member would be returned, for an object a copy, and the changes
    // would be lost with it.
    return (project.solver);
  } else {
    return Class(project);
  }
}

template <class Result>
int answerOf(Result&& result) {
  // A pointer becomes 1, or 0 when it is null; other results are converted to a number.
  if constexpr (std::is_pointer_v<std::decay_t<Result>>) {
    return result != nullptr;
  } else {
    return static_cast<int>(result);
  }
}

// Hands the fields of a record over, one after the other, and what they then are back.
template <class Record, class Call, class... Given>
int callWith(Record& record, Bytes rest, Call& call, Given&... given) {
  // A record is a chain of `first` and `rest`. Each step appends its `first` to `given`, so a
  // chain of a, b and c ends in a call with a, b, c, in the order of the arguments. They are
  // references into the record, and what the operation writes to them stays there.
  if constexpr (requires { record.rest; }) {
    return callWith(record.rest, rest, call, given..., record.first);
  } else {
    return call(rest, given..., record.first);
  }
}

template <class... Arguments, class Call>
int run(Bytes bytes, Call call) {
  using Record = RequestRecord<typename FieldOf<Arguments>::Type...>;
  static_assert(std::is_trivially_copyable_v<Record>);
  Record record;
  // Copied rather than cast, as the block of the host need not be aligned for the record.
  // `isLongEnough` has made sure that it holds this many bytes.
  std::memcpy(&record, bytes.data(), sizeof record);
  const int answer = callWith(record, bytes.subspan(sizeof record), call);
  // Written back whatever the answer is, so output fields reach the host, for example the serial
  // in a record given to `create`.
  std::memcpy(bytes.data(), &record, sizeof record);
  return answer;
}

// Up to its end mark, or to that of the record.
std::string_view textOf(Bytes bytes) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  // Without a zero `find` gives `npos`, and `substr` then takes the whole, so a text that fills
  // its record needs no end mark.
  return text.substr(0, text.find('\0'));
}

template <auto operation, class Result, class Class, class... Arguments>
constexpr HostRequest rowFor(uint16_t code) {
  using Record = RequestRecord<typename FieldOf<Arguments>::Type...>;
  return {code, sizeof(Record), 0, [](Project& project, Bytes bytes, Translation) {
            return run<Arguments...>(bytes, [&project](Bytes, auto&... fields) {
              // `auto&&` binds to the solver as a reference and keeps a freshly made target alive
              // until the call is over.
              auto&& target = targetIn<Class>(project);
              if constexpr (std::is_void_v<Result>) {
                (target.*operation)(fields...);
                return 1;
              } else {
                return answerOf((target.*operation)(fields...));
              }
            });
          }};
}

// The overloads exist to take the signature apart: class, result and arguments are deduced from
// the pointer. Constant methods have pointers of another type and need the second one.
template <auto operation, class Class, class Result, class... Arguments>
constexpr HostRequest rowOf(uint16_t code, Result (Class::*)(Arguments...)) {
  return rowFor<operation, Result, Class, Arguments...>(code);
}
template <auto operation, class Class, class Result, class... Arguments>
constexpr HostRequest rowOf(uint16_t code, Result (Class::*)(Arguments...) const) {
  return rowFor<operation, Result, Class, Arguments...>(code);
}
// A function of its own gets the project first.
template <auto operation, class Result, class... Arguments>
constexpr HostRequest rowOf(uint16_t code, Result (*)(Project&, Arguments...)) {
  return {code, sizeof(RequestRecord<typename FieldOf<Arguments>::Type...>), 0,
          [](Project& project, Bytes bytes, Translation) {
            return run<Arguments...>(bytes,
                                     [&project](Bytes, auto&... fields) { return operation(project, fields...); });
          }};
}

template <auto operation>
constexpr HostRequest request(uint16_t code) {
  // Passed twice: as a constant that the row's function can use without a capture, and as an
  // argument from which `rowOf` deduces the types.
  return rowOf<operation>(code, operation);
}

// One that needs no record.
template <int (*operation)(Project&)>
constexpr HostRequest plainRequest(uint16_t code) {
  return {code, 0, 0, [](Project& project, Bytes, Translation) { return operation(project); }};
}

// The text that follows the serial of its owner.
template <int (ProjectNotes::*operation)(const zynserial&, std::string_view)>
constexpr HostRequest notesRequest(uint16_t code) {
  return {code, sizeof(zynserial), 0, [](Project& project, Bytes bytes, Translation) {
            return run<zynserial>(bytes, [&project](Bytes text, const zynserial& owner) {
              return (ProjectNotes(project).*operation)(owner, textOf(text));
            });
          }};
}

// The points that follow the serial of their owner and their count.
template <int (PartParameters::*operation)(const zynserial&, std::span<const CurvePoint>)>
constexpr HostRequest curveRequest(uint16_t code) {
  // The count must stay the last field, for `isLongEnough` reads it from the end of the fixed
  // part.
  return {code, sizeof(RequestRecord<zynserial, uint32_t>), sizeof(CurvePoint),
          [](Project& project, Bytes bytes, Translation) {
            return run<zynserial, uint32_t>(bytes, [&project](Bytes list, const zynserial& owner, uint32_t count) {
              std::vector<CurvePoint> points(count);
              // The count has been checked against the size of the block before, so the copy stays
              // inside it. The pointer of an empty vector may be null, hence the test.
              if (count > 0) std::memcpy(points.data(), list.data(), count * sizeof(CurvePoint));
              return (PartParameters(project).*operation)(owner, points);
            });
          }};
}

// Requests that are no operation

int ignoreRequest(Project&) { return 0; }  // of older hosts

int setPreferences(Project& project, const ProjectPreferences& preferences) {
  project.preferences = preferences;
  return 1;
}

int setUnitSettings(Project& project, const UnitSettings& units) {
  project.setUnitSettings(units);
  return 1;
}

int setHeader(Project& project, const ProjectRecord& record) {
  project.setName(std::string(record.identity.getName()).c_str());
  project.projectData.setTitle(textIn(record.title));
  // A header without a valid serial leaves the project the one it has.
  if (const ZYNSerial serial(record.identity.serial); !serial.isInvalid()) project.setSerial(serial);
  project.setStoredStateValue(record.stateValue);
  project.setStoredGriddingVersion(record.griddingVersion);
  return 1;
}

int setLinkedEntity(Project& project, const EntityRecord& entity) {
  project.linkedEntityRecord = entity;
  return 1;
}

int writeState(Project& project) {
  constexpr uint32_t written = 2;
  project.setStateValue(written);
  return 1;
}

template <void (PRJEMCOutputLists::*add)(float)>
int addOutputValue(Project& project, float value) {
  (project.emcOutputLists.*add)(value);
  return 1;
}

int tellTimes(Project& project, ProjectObserver::TimeSettings kind) {
  if (project.state.observer) project.state.observer->timeSettingsChanged(kind);
  return 1;
}

template <void (PRJTransientSaveTimeList::*change)(float)>
int changeSaveTime(Project& project, float time) {
  (project.transientSaveTimes.*change)(time);
  // Told after the change, so an observer that looks at the list finds it up to date.
  return tellTimes(project, ProjectObserver::saveTimes);
}

int tellHostTimes(Project& project) { return tellTimes(project, ProjectObserver::ofTheHost); }

int addNodePair(Project& project, const zynserial& network, const EntityRecord& first, const EntityRecord& second,
                double resistance) {
  return DomainDetails(project).addNetworkNodePair(network, {first, second, resistance, std::nullopt});
}

// A rectangle of a die as it stands in a request. Without an extent it is the power of the next cell.
struct DieSourceRecord {
  std::array<double, 4> ends{};  // along x and y, in metres
  double power = 0;
  char name[40] = {};
};
int addDieSource(Project& project, const zynserial& die, const DieSourceRecord& source) {
  PartParameters parameters(project);
  const auto& [xStart, xEnd, yStart, yEnd] = source.ends;
  // Only four exact zeros mean a cell: {0, 0, 0, 0} with a power of 2 calls `addDieValue(die, 2)`
  // and the name is dropped, while {0, 0.01, 0, 0.01} calls `addDieSource` with that rectangle.
  const bool isCell = std::ranges::all_of(source.ends, [](double end) { return end == 0; });
  return isCell ? parameters.addDieValue(die, source.power)
                : parameters.addDieSource(die,
                                          {xStart, xEnd, yStart, yEnd, source.power, std::string(textIn(source.name))});
}

// In a wall, or in a block, where the direction of the hole is given as a negative number.
int addHole(Project& project, const zynserial& owner, int32_t place, HoleRecord& hole) {
  ObjectFactory factory(project);
  // The sign is taken off in unsigned numbers: -3 becomes 3, and even the lowest 32-bit value has
  // a result without overflow. 0 counts as a wall.
  return place < 0 ? factory.addBlockHole(owner, hole, 0u - static_cast<uint32_t>(place))
                   : factory.addWallHole(owner, static_cast<uint32_t>(place), hole);
}

int reparent(Project& project, const zynserial& object, const zynserial& parent, uint32_t position) {
  return ObjectTree(project).reparentObject(object, parent, position, true);
}

// Ascending codes.
constexpr HostRequest requests[] = {
    request<&NumberedRequests::create>(301).unmarked(),
    request<reparent>(302).unmarked(),
    request<&ObjectTree::deleteObject>(303).unmarked(),
    request<&ObjectRecords::updateObjectBySerial>(304).unmarked(),
    request<&ObjectRecords::setSmartPartRecordBySerial>(305),
    request<&NumberedRequests::rememberPart>(306),
    request<addHole>(307),
    request<&NumberedRequests::findOrCreateBlockCorrection>(308),
    request<&ObjectTree::setObjectBlockCorrection>(309),
    request<&PartParameters::addFanCurvePoint>(310),
    request<&AttributeItems::addSurfaceExchangeCurvePoint>(311),
    request<&PartParameters::addNetworkLink>(312),
    request<&PartParameters::setNetworkLinkValue>(313),
    request<&PartParameters::removeNetworkLink>(314),
    request<&PartParameters::setNetworkNode>(315),
    request<&PartParameters::replaceNetworkNode>(316),
    request<&PartParameters::removeNetworkNodeAt>(317),
    request<&AttributeItems::addResistanceCurvePoint>(318),
    request<&AttributeItems::addTransientCurvePoint>(319),
    request<&AttributeItems::removeTransientCurvePoint>(320),
    request<addNodePair>(321),
    request<addDieSource>(322),
    request<&PartParameters::clearDieSources>(323),
    request<&PartParameters::addCRACCapacityPoint>(324),
    request<&AttributeItems::addSourceCurvePoint>(325),
    request<&PartParameters::setNetworkNodeValue>(326),
    request<&AttributeItems::addTransientTemperaturePoint>(327),
    request<&AttributeItems::removeTransientTemperaturePoint>(328),
    request<&AttributeItems::addTransientSecondTemperaturePoint>(329),
    request<&AttributeItems::removeTransientSecondTemperaturePoint>(330),
    request<&PartParameters::clearFanCurve>(331),
    curveRequest<&PartParameters::setFanCurve>(332),
    request<&DomainDetails::clearNetworkNodePairs>(333),
    {334, sizeof(ControlFrequencyPointsRecord), sizeof(CurvePoint),
     [](Project& project, Bytes bytes, Translation) {
       return AttributeItems(project).addControlFrequencyTablePoints(bytes);
     }},
    plainRequest<ignoreRequest>(335),
    request<&AttributeItems::addMaterialCurvePoint>(336),

    {401, sizeof(RequestRecord<zynserial, TypedAttributeRecord, uint32_t>), 0,
     [](Project& project, Bytes bytes, Translation translation) {
       // Written out because the function made by `request` drops the translation, which
       // `addAttribute` needs.
       return run<zynserial, TypedAttributeRecord, uint32_t>(
           bytes, [&](Bytes, auto& serial, auto& record, auto action) {
             return NumberedRequests(project).addAttribute(serial, record, action, translation);
           });
     }},
    request<&NumberedRequests::modifyAttribute>(402),
    request<&NumberedRequests::deleteAttribute>(403),
    request<&AttributeAssignment::assignAttribute>(404),
    request<&AttributeAssignment::unassignAttribute>(405),

    request<setPreferences>(601).unmarked(),
    request<setHeader>(602),
    request<&SettingsRecords::setModelData>(603),
    request<&SettingsRecords::setEMCSolCntl>(604),
    request<&SettingsRecords::setEMCAdvCntl>(605),
    request<&SettingsRecords::setFarField>(606),
    request<&SettingsRecords::setCylindricalSurface>(607),
    request<&SettingsRecords::setEMModelData>(608),
    request<&SettingsRecords::setTurbulence>(609),
    request<&SettingsRecords::setTransientControl>(611),
    request<&SettingsRecords::setGravity>(612),
    request<&SettingsRecords::setGlobalSettings>(613),
    request<&SettingsRecords::setOverallControl>(614),
    request<&SettingsRecords::setGridSmoothRecord>(615),
    request<&SettingsRecords::setSolutionDomain>(616),
    request<setUnitSettings>(617).unmarked(),
    {618, 0, 0,
     [](Project& project, Bytes bytes, Translation) {
       project.projectDirectory = textOf(bytes);
       return 1;
     }},
    request<setLinkedEntity>(619),
    request<&SettingsRecords::setEMCCellCombining>(620),
    request<&SettingsRecords::setEMCBroadbandEmission>(621),
    request<&SettingsRecords::setDomainWords>(622),
    request<&SettingsRecords::setConcentration>(623),
    plainRequest<writeState>(626),

    request<&SolverControls::setInitialValue>(701),
    request<&SolverControls::setVarControl>(702),
    request<&SolverControls::setSolControl>(703),
    request<&DomainDetails::addInitialSubDomain>(705),
    request<&DomainDetails::deleteInitialSubDomain>(706),
    request<&DomainDetails::addGridPatch>(707),
    request<&DomainDetails::addTimePatch>(708),
    request<&DomainDetails::setTimePatch>(709),
    request<&DomainDetails::deleteTimePatch>(710),
    request<&DomainDetails::setWirePoint>(711),
    request<&DomainDetails::setFaceType>(712),
    request<&SolverControls::setRange>(713),
    request<addOutputValue<&PRJEMCOutputLists::addFirstValue>>(714),
    request<changeSaveTime<&PRJTransientSaveTimeList::addSaveTime>>(715),
    request<changeSaveTime<&PRJTransientSaveTimeList::removeSaveTime>>(716),
    request<addOutputValue<&PRJEMCOutputLists::addSecondValue>>(717),
    notesRequest<&ProjectNotes::setNotesText>(718),
    notesRequest<&ProjectNotes::appendNotesText>(719),
    request<&SolverControls::addVarControlMonitor>(720),
    request<&SolverControls::removeVarControlMonitor>(721),
    plainRequest<tellHostTimes>(723),
};
// The lookup goes by `places` and does not need the order. Equal codes pass this test, so each
// must be used only once: in `places` the later row would win.
static_assert(std::ranges::is_sorted(requests, std::less<>(), &HostRequest::code));

// What the requests of a range have in common.
struct Family {
  // Both ends belong to the range. The code for an unknown request is also the status for a record
  // that is too short.
  uint32_t first, last;
  uint32_t unknownCode;  // the status of one that there is not
  bool marksSolution = false;
};
constexpr Family objects{301, 336, ProjectStatus::unknownObjectRequest, true};
constexpr Family attributes{401, 405, ProjectStatus::unsupportedAttribute};
constexpr Family settings{601, 626, ProjectStatus::unknownSettingsRequest};
constexpr Family lists{701, 723, ProjectStatus::unknownGroupRequest};

// By its distance from the first code; past the end of the table where there is no request.
constexpr auto places = [] {
  // There are 423 places, from 0 for code 301 to 422 for code 723, so the families must lie
  // between these. A row with a code outside them would not compile, since the table is filled at
  // compile time.
  std::array<uint8_t, lists.last - objects.first + 1> all;
  // The number of rows serves as the mark for no request and has to fit into 8 bits like the
  // places themselves, so there can be at most 255 rows.
  all.fill(static_cast<uint8_t>(std::size(requests)));
  for (std::size_t i = 0; i < std::size(requests); ++i) all[requests[i].code - objects.first] = static_cast<uint8_t>(i);
  return all;
}();

const HostRequest* find(const Family& family, uint32_t code) {
  // This also keeps the subtraction below from wrapping and the index inside the table. A code of
  // another family is unknown here even if it has a row.
  if (code < family.first || code > family.last) return nullptr;
  const uint8_t place = places[code - objects.first];
  // Gaps within a family end here: 610 lies in the range of the settings but has no row.
  return place < std::size(requests) ? &requests[place] : nullptr;
}

bool isLongEnough(const HostRequest& request, Bytes record) {
  if (record.size() < request.length) return false;
  if (request.itemSize == 0) return true;
  uint32_t count;
  std::memcpy(&count, record.data() + request.length - sizeof count, sizeof count);
  // Divided rather than multiplied, so a huge count cannot overflow. If 50 bytes are left for
  // items of 16, three fit: a count of 3 passes and 4 does not.
  return count <= (record.size() - request.length) / request.itemSize;
}

int dispatch(Project& project, const Family& family, uint32_t code, Bytes record, Translation translation = nullptr) {
  ProjectState& state = project.state;
  const HostRequest* const request = find(family, code);
  // Refused before the marks are set, so a record that is too short does not make the project
  // count as modified.
  if (request && !isLongEnough(*request, record)) return state.fail(family.unknownCode);
  // An unknown code marks the project as well. The marks are set before the request runs and
  // remain if it fails.
  if (!request || request->isMarked) {
    state.modified = 1;
    if (family.marksSolution) state.solutionOutOfDate = 1;
  }
  return request ? request->run(project, record, translation) : state.fail(family.unknownCode);
}

}  // namespace

int NumberedRequests::objectRecordOperation(uint32_t code, Bytes record) {
  return dispatch(project, objects, code, record);
}
int NumberedRequests::attributeRecordOperation(uint32_t code, Bytes record, const SerialTranslationMap* translation) {
  return dispatch(project, attributes, code, record, translation);
}
int NumberedRequests::settingsRecordOperation(uint32_t code, Bytes record) {
  return dispatch(project, settings, code, record);
}
int NumberedRequests::listRecordOperation(uint32_t code, Bytes record) {
  return dispatch(project, lists, code, record);
}

int NumberedRequests::keypointRecordOperation(uint32_t code, Bytes record) {
  // Whole words only: of 10 bytes the first 8 make two words and the last 2 are dropped.
  std::vector<uint32_t> words(record.size() / sizeof(uint32_t));
  if (!words.empty()) std::memcpy(words.data(), record.data(), words.size() * sizeof(uint32_t));
  const bool isDone = editDeactivatedKeypoints(project.deactivatedKeypoints, code, words);
  if (!isDone) return state.fail(ProjectStatus::unknownSettingsRequest);
  // Unlike in `dispatch`, the project is marked only after the edit has succeeded.
  state.modified = 1;
  return 1;
}

// Objects

int NumberedRequests::create(const zynserial& parent, ObjectRecord& record, uint32_t wall) {
  PRJGeometricModel& model = project.geometricModel;
  ObjectFactory factory(project);
  if (record.typeCode == TypeCode::assembly) {
    // Only an assembly without a valid parent can become one of the two tops of the model, and
    // only while one of them is not there yet. In a model with neither, the first request makes
    // the System assembly; once that stands, the next sets the root assembly.
    const bool isRoot = ZYNSerial(parent).isInvalid() && !(model.getSystemAssembly() && model.getRootAssembly());
    if (!isRoot) return factory.createAssembly(parent, record) != nullptr;
    if (!isFinite(record.transform)) return state.fail(ProjectStatus::missing);
    const PRJAssembly& made =
        model.getSystemAssembly() ? model.setRootAssembly(record) : model.replaceSystemAssembly(record);
    // The new serial goes back to the host through the record. The mark is set by hand below,
    // since `dispatch` does not mark for request 301.
    record.identity.serial = made.getSerial();
    state.modified = 1;
    return 1;
  }
  // A copy, so the identity written into it below does not stay in the part that the project
  // remembers.
  PartRecord part = project.rememberedPart;
  const PRJTransfObj* const found = findObject(parent);
  const bool isInWall = record.typeCode == TypeCode::hole && found && found->getTypeCode() == TypeCode::enclosure;
  // A hole in an enclosure goes to a wall only if the remembered part is a hole too; otherwise it
  // takes the common path below, where `wall` is not used.
  if (isInWall && part.type == TypeCode::hole) {
    // The identity must be replaced before the hole is read out, or the new hole would go by that
    // of the remembered part.
    part.set(record.identity);
    auto hole = part.get<HoleRecord>();
    const int isMade = factory.addWallHole(parent, wall, hole);
    record.identity = hole.identity;
    return isMade;
  }
  // A remembered part of another type is not handed over, so the factory gets null in its place.
  return factory.createObject(parent, record, part.type == record.typeCode ? &part : nullptr) != nullptr;
}

// Overwrites what was remembered before. `create` does not clear it, so several objects can be
// made from one part.
int NumberedRequests::rememberPart(const PartRecord& record) {
  project.rememberedPart = record;
  return 1;
}

int NumberedRequests::findOrCreateBlockCorrection(EntityRecord& group) {
  const PRJGroup* const found = project.groups.add(GroupKind::blockCorrection, group);
  if (!found) return state.fail(ProjectStatus::noBlockCorrection);
  // The host gets the identity of the group as it stands in the project, which may differ from the
  // one it sent.
  group = found->getIdentity();
  return 1;
}

// Attributes

int NumberedRequests::addAttribute(const zynserial& serial, TypedAttributeRecord& record, uint32_t sourceAction,
                                   const SerialTranslationMap* translation) {
  // Matters for sources only: with this action the record adds an option under `serial`, with
  // another it is treated as an attribute of its own.
  constexpr uint32_t add = 1;
  AttributeItems items(project);
  if (record.type == AttributeType::source && sourceAction == add) {
    return items.addSourceOption(serial, record.get<SourceAttributeRecord>());
  }
  if (record.type == AttributeType::transientSubFunction) {
    auto function = record.get<SubFunctionAttributeRecord>();
    const int isAdded = items.addTransientSubFunction(serial, function);
    // The function was copied out of the record, so what the operation changed has to be put back
    // for the host.
    record.set(function);
    return isAdded;
  }
  if (record.type == AttributeType::controlFrequency) {
    return items.addControlFrequency(serial, record.get<ControlFrequencyAttributeRecord>());
  }
  // For the remaining types the serial that counts is the one inside the record, not the argument.
  // If an attribute of this type has it already, the answer is 1 and nothing is made.
  const zynserial own = record.get<EntityRecord>().serial;
  return items.findAttributeOfType(own, record.type) ? 1 : project.attributes.createAttribute(record, translation);
}

int NumberedRequests::modifyAttribute(const zynserial& serial, TypedAttributeRecord& record, uint32_t sourceAction) {
  // Sources with another action go on to the end, where the record is set for the attribute as a
  // whole.
  constexpr uint32_t modify = 2;
  AttributeItems items(project);
  if (record.type == AttributeType::source && sourceAction == modify) {
    return items.modifySourceOption(serial, record.get<SourceAttributeRecord>());
  }
  if (record.type == AttributeType::transientSubFunction) {
    return items.modifyTransientSubFunction(serial, record.get<SubFunctionAttributeRecord>());
  }
  if (record.type == AttributeType::controlFrequency) {
    return items.modifyControlFrequency(serial, record.get<ControlFrequencyAttributeRecord>());
  }
  return project.attributes.setAttributeRecord(serial, record);
}

int NumberedRequests::deleteAttribute(const zynserial& serial, TypedAttributeRecord& record, uint32_t sourceAction) {
  constexpr uint32_t remove = 3;
  AttributeItems items(project);
  if (record.type == AttributeType::source && sourceAction == remove) {
    return items.deleteSourceOption(serial, record.get<SourceAttributeRecord>());
  }
  if (record.type == AttributeType::transientSubFunction) {
    return items.deleteTransientSubFunction(serial, record.get<SubFunctionAttributeRecord>());
  }
  if (record.type == AttributeType::controlFrequency) {
    return items.deleteControlFrequency(serial, record.get<ControlFrequencyAttributeRecord>());
  }
  // Here the record matters only for its type; what to delete is told by `serial`. A source with
  // another action than `remove` ends here too.
  return project.attributes.deleteAttribute(serial, record.type);
}
