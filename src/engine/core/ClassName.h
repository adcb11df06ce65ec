#pragma once
// ClassName(typeid(object)) is the full name of an object's own class, for logs.

#include <string>
#include <typeinfo>

namespace engine {

std::string ClassName(const std::type_info& type);

}  // namespace engine
