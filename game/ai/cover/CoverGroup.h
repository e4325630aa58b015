/*
 * Holds a group's covers and its links to neighbouring groups, both as plain lists that are filled
 * from outside and don't check for duplicates.
 */
#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <vector>

class Cover;

// Group of nearby covers. Registered with the CoverManager while enabled.
class CoverGroup final : public engine::Component
{
public:
	using Covers = std::vector<engine::Ref<Cover>>;

	const Covers& GetCovers() const { return *m_Covers; }
	void AddCover(Cover& inCover) { m_Covers->emplace_back(inCover); }
	const std::vector<engine::Ref<CoverGroup>>& NeighbouringGroups() const { return m_NeighbouringGroups; }
	// Links one way only; the caller has to add this group to inGroup as well for a mutual link.
	void AddNeighbour(CoverGroup& inGroup) { m_NeighbouringGroups.emplace_back(inGroup); }

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override;
	void HandleDisabled() override;

private:
	std::shared_ptr<Covers> m_Covers = std::make_shared<Covers>();
	std::vector<engine::Ref<CoverGroup>> m_NeighbouringGroups;
};
