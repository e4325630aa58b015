#include "game/net/schema/NetTemplates.h"

#include "engine/net/NetEntity.h"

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

void Register()
{
	for (const Entry& entry : All())
	{
		// A knife is owned by its thrower's client, everything else by the server.
		engine::EntityTemplates::Register(entry.Id, "Entities/" + entry.Name, entry.Id == ThrowingKnife);
	}
}

} // namespace NetTemplates
