#include "game/net/schema/NetTemplates.h"

namespace NetTemplates
{

const std::vector<Entry>& All()
{
	static const std::vector<Entry> ALL = {
#define TEMPLATE(Id, Name) {Id, #Name},
#include "game/net/schema/table/Templates.inc"
#undef TEMPLATE
	};
	return ALL;
}

} // namespace NetTemplates
