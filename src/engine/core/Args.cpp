/*
 * Keeps a loose argument as one of four kinds, a whole number, a real number, a text or anything
 * else, and gives it back by pointer. Setting one kind replaces whatever was held. Reading another
 * kind than the held one gives null, and on that the header's templates convert, look further or
 * fall back.
 */
#include "engine/core/Args.h"

namespace engine {

Value::Value() noexcept = default;
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value::~Value() = default;
// The copy is made in the parameter, before data_ changes, so assigning a value to itself keeps
// it.
Value& Value::operator=(Value other) noexcept {
  data_ = std::move(other.data_);
  return *this;
}

void Value::SetWhole(std::int64_t value) { data_.emplace<std::int64_t>(value); }
void Value::SetReal(double value) { data_.emplace<double>(value); }
void Value::SetText(std::string_view value) { data_.emplace<std::string>(value); }
void Value::SetOther(std::any value) { data_.emplace<std::any>(std::move(value)); }
const std::int64_t* Value::Whole() const { return std::get_if<std::int64_t>(&data_); }
const double* Value::Real() const { return std::get_if<double>(&data_); }
const std::string* Value::Text() const { return std::get_if<std::string>(&data_); }
const std::any* Value::Other() const { return std::get_if<std::any>(&data_); }

Args::Args() noexcept = default;
Args::Args(std::initializer_list<Value> values) : std::vector<Value>(values) {}
Args::Args(const Args&) = default;
Args::Args(Args&&) noexcept = default;
Args::~Args() = default;
Args& Args::operator=(Args other) noexcept {
  swap(other);
  return *this;
}

}  // namespace engine
