#pragma once

#include "game/ai/cover/CoverGroup.h"

// Registry of the covers in all enabled groups.
class CoverManager final : public engine::Component
{
public:
	using CoverLists = std::vector<std::shared_ptr<CoverGroup::Covers>>;

	static void AddCovers(const std::shared_ptr<CoverGroup::Covers>& inCovers);
	static void RemoveCovers(const std::shared_ptr<CoverGroup::Covers>& inCovers);
	// Returns nullptr and logs an error if there is no manager.
	static const CoverLists* GetActiveCovers();

	void HandleCreated() override { m_THIS = this; }
	void HandleDestroyed() override { m_THIS = nullptr; }

private:
	static inline CoverManager* m_THIS = nullptr;

	CoverLists m_CoversList;
};
