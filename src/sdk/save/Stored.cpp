/*
 * Clears a record in place by walking its schema's fields, and logs notes about deleting or
 * restructuring stored contents.
 */
#include "sdk/save/Stored.h"

#include "engine/core/Log.h"

void ClearStorage(const Schema& record, void* value) {
  EachField(record, value, [](const Schema& schema, void* member) {
    // Nested records recurse down to their own fields; other kinds use their schema's clear.
    if (schema.kind == Schema::Record)
      ClearStorage(schema, member);
    else
      schema.clear(member);
  });
}

namespace storage {

void NoteDeletion() {
  Log::Note("You are deleting some of the contents of the storage, please double check if you really want to do this");
}

void NoteReordering() {
  Log::Note("You are changing some structures of the storage, please double check if you really want to do this");
}

}  // namespace storage
