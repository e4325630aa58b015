#pragma once

#include "game/ai/cover/CoverGroup.h"

// Has the covers of all groups that are switched on.
class CoverManager final : public engine::Component
{
public:
	using CoverLists = std::vector<std::shared_ptr<CoverGroup::Covers>>;

	static void AddCovers(const std::shared_ptr<CoverGroup::Covers>& inCovers);
	static void RemoveCovers(const std::shared_ptr<CoverGroup::Covers>& inCovers);
	// None, and a logged error, without a manager.
	static const CoverLists* GetActiveCovers();

	void HandleCreated() override { m_THIS = this; }
	void HandleDestroyed() override { m_THIS = nullptr; }

private:
	static inline CoverManager* m_THIS = nullptr;

	CoverLists m_CoversList;
};
