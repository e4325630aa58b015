#pragma once

#include "game/presentation/sectors/Portal.h"

// Portals that open and close together. All other functions throw std::logic_error: a group has no state of its own and
// can't be part of another group.
class PortalGroup : public PortalBase
{
public:
	void Open() override;
	void Close() override;
	bool InOpened() const override;
	void GroupOpen() override;
	void GroupClose() override;

	static void Describe(engine::TypeDescription& outType);

private:
	std::vector<engine::Ref<Portal>> m_Portals;
};

class PortalGroup_Wrapper final : public PortalGroup
{
public:
	static void Describe(engine::TypeDescription& outType);

private:
	bool m_DrawGizmo = true;
};
