/*
 * Copies a record field by field, descending into nested records; other kinds use their schema's
 * own assignment.
 */
#include "engine/Schema.h"

namespace engine {

void CopyFields(const Schema& record, void* to, const void* from) {
  // The base gets the same addresses, so it must start where the record does.
  if (record.base) CopyFields(record.base(), to, from);
  for (auto& field : record.fields) {
    auto& schema = field.schema();
    auto* target = static_cast<char*>(to) + field.offset;
    auto* source = static_cast<const char*>(from) + field.offset;
    if (schema.kind == Schema::Record) CopyFields(schema, target, source);
    else schema.assign(target, source);
  }
}

}  // namespace engine
