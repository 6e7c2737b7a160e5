// The base of the operations that change a project for programs, by serials and records. An operation keeps the marks
// of what is out of date, tells the observer, and answers 1 when it is done and 0 when not; the project's status says
// why. The classes hold nothing and are made where they are called:
//
//   int AttributeItems::addTransientTemperaturePoint(const zynserial& serial, CurvePoint point) {
//     return onAttribute<PRJTransientP>(serial, [&](auto& curve) { curve.addRisePoint(point.x, point.y); });
//   }
//   AttributeItems(project).addTransientTemperaturePoint(serial, {20, 1.5f});
#pragma once

#include <type_traits>
#include <utility>

#include "project/Project.h"
#include "project/ProjectObserver.h"

class ProjectOperations {
 public:
  explicit ProjectOperations(Project& project) : project(project), state(project.state) {}

 protected:
  // Null where there is none, or one of another class. The zero serial names the Root Assembly.
  template <class Object = PRJTransfObj>
  Object* findObject(const zynserial& serial) const {
    return dynamic_cast<Object*>(project.findEntity(serial));
  }

  // Marks the project as modified, and does something to an object, or to an attribute of the library, which puts out
  // of date what new values of its type do. What cannot fail answers nothing. Without a target of that class: the
  // status, unless it is `none`, and 0; that marks nothing.
  template <class Object = PRJTransfObj, class Change>
  int onObject(const zynserial& serial, Change&& change, uint32_t statusWithout = ProjectStatus::missing) const {
    return on(findObject<Object>(serial), std::forward<Change>(change), statusWithout);
  }
  template <class Attribute, class Change>
  int onAttribute(const zynserial& serial, Change&& change, uint32_t statusWithout = ProjectStatus::missing) const {
    return on(project.attributeLibrary.find<Attribute>(serial), std::forward<Change>(change), statusWithout);
  }

  // What both do, for a target that was found otherwise; or null.
  template <class Target, class Change>
  int on(Target* target, Change&& change, uint32_t statusWithout) const {
    if (!target) return statusWithout == ProjectStatus::none ? 0 : state.fail(statusWithout);
    state.modified = 1;
    if constexpr (std::is_void_v<std::invoke_result_t<Change, Target&>>) {
      change(*target);
    } else if (!change(*target)) {
      return 0;
    }
    if constexpr (std::is_base_of_v<PRJProperty, Target>) state.attributeChanged(target->getTypeCode(), target);
    return 1;
  }

  // tell(&ProjectObserver::objectUpdated, object): nobody hears it without an observer.
  template <class... Parameters, class... Arguments>
  void tell(void (ProjectObserver::*event)(Parameters...), Arguments&&... arguments) const {
    if (state.observer) (state.observer->*event)(std::forward<Arguments>(arguments)...);
  }

  Project& project;
  ProjectState& state;
};
