// Included first in a build with the thread sanitizer. Protobuf's headers give its maps other members under that
// sanitizer than the installed library has, so they must not learn of it. The standard library must.
#include <memory>
#undef __SANITIZE_THREAD__
