/*
 * Enabled groups put their cover lists into the manager in m_THIS, and disabled ones take them out
 * again; searches read the lists through GetActiveCovers. The calls are static, so they work only
 * between the manager's HandleCreated and HandleDestroyed.
 */
#include "game/ai/cover/CoverManager.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "game/ai/cover/Cover.h"

namespace
{

const engine::Registration<CoverGroup> COVER_GROUP("CoverGroup");
const engine::Registration<CoverManager> COVER_MANAGER("CoverManager");

} // namespace

void CoverGroup::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_NeighbouringGroups", &CoverGroup::m_NeighbouringGroups);
}

void CoverGroup::HandleEnabled()
{
	CoverManager::AddCovers(m_Covers);
}

void CoverGroup::HandleDisabled()
{
	CoverManager::RemoveCovers(m_Covers);
}

void CoverManager::AddCovers(const std::shared_ptr<CoverGroup::Covers>& inCovers)
{
	if (m_THIS == nullptr)
	{
		engine::Log::Error("CoverManager is not initialized!");
		return;
	}
	m_THIS->m_CoversList.push_back(inCovers);
}

void CoverManager::RemoveCovers(const std::shared_ptr<CoverGroup::Covers>& inCovers)
{
	if (m_THIS != nullptr)
	{
		// Shared pointers compare by address, so this removes that very list and not another one
		// with equal content.
		std::erase(m_THIS->m_CoversList, inCovers);
	}
}

const CoverManager::CoverLists* CoverManager::GetActiveCovers()
{
	if (m_THIS == nullptr)
	{
		engine::Log::Error("CoverManager is not initialized!");
		return nullptr;
	}
	return &m_THIS->m_CoversList;
}
