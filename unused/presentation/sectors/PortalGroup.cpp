#include "unused/presentation/sectors/PortalGroup.h"

#include "engine/core/Fields.h"

#include <stdexcept>

namespace
{
const engine::Registration<PortalGroup_Wrapper> PORTAL_GROUP_REGISTRATION("PortalGroup_Wrapper");
} // namespace

void PortalGroup::Open()
{
	for (const engine::Ref<Portal>& portal : m_Portals)
	{
		portal->Open();
	}
}

void PortalGroup::Close()
{
	for (const engine::Ref<Portal>& portal : m_Portals)
	{
		portal->Close();
	}
}

bool PortalGroup::InOpened() const
{
	throw std::logic_error("Not implemented: InOpened of a PortalGroup");
}

void PortalGroup::GroupOpen()
{
	throw std::logic_error("Not implemented: a PortalGroup in another group");
}

void PortalGroup::GroupClose()
{
	throw std::logic_error("Not implemented: a PortalGroup in another group");
}

void PortalGroup::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Portals", &PortalGroup::m_Portals);
}

void PortalGroup_Wrapper::Describe(engine::TypeDescription& outType)
{
	PortalGroup::Describe(outType);
	outType.Field("m_DrawGizmo", &PortalGroup_Wrapper::m_DrawGizmo);
}
