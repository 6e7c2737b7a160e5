/*
 * Hands each post straight to the handler in one process-wide atomic pointer, on the poster's
 * thread and without a queue.
 */
#include "base/ModelMessageSink.h"

#include <atomic>
#include <utility>

namespace {

std::atomic<ModelMessageHandler*> installed = nullptr;

}  // namespace

void ModelMessageSink::setHandler(ModelMessageHandler* handler) { installed = handler; }

ModelMessageHandler* ModelMessageSink::getHandler() { return installed; }

void ModelMessageSink::post(unsigned category, unsigned severity, unsigned number, const char* text) {
  // The pointer is read once, so a handler removed after the test cannot turn this into a call on
  // null.
  if (ModelMessageHandler* handler = installed) handler->post(category, severity, number, text);
}

void ModelMessageSink::post(unsigned category, unsigned severity, unsigned number, std::wstring text) {
  if (ModelMessageHandler* handler = installed) handler->postWide(category, severity, number, std::move(text));
}
