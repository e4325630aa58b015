#include "game/ai/framework/BrainManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/characters/records/BasicBrain.h"

#include <algorithm>
#include <stdexcept>

BrainManager::BrainManager(const std::vector<BrainTreeBuilder::BrainPair>& inBrainDefs)
    : m_BrainTreeBuilder(inBrainDefs)
{
}

BrainManager::~BrainManager() = default;

void BrainManager::RegisterBrain(std::shared_ptr<BasicBrain> inBrain, BeforeTickAction inBeforeTickAction)
{
	std::unique_ptr<BrainTree::Behavior> tree = m_BrainTreeBuilder.CreateBrainTree(inBrain->Type, inBrain->Memory());
	if (tree == nullptr)
	{
		throw std::runtime_error("Failed to create Brain: " + std::string(engine::EnumName(inBrain->Type)) + "|" +
		                         std::string(engine::EnumName(inBrain->GetID().Side)));
	}
	m_BrainList.push_back(
	    std::make_unique<BrainHolder>(BrainHolder{std::move(inBrain), std::move(tree), std::move(inBeforeTickAction)}));
}

BrainManager::BrainHolder* BrainManager::Find(const BasicBrain& inBrain, std::string_view inPurpose)
{
	const auto found = std::find_if(m_BrainList.begin(), m_BrainList.end(),
	                                [&](const auto& inHolder) { return inHolder->m_ClientBrain.get() == &inBrain; });
	if (found == m_BrainList.end())
	{
		engine::Log::Error("Invalid Brain to " + std::string(inPurpose) + ": " + inBrain.GetID().ToString());
		return nullptr;
	}
	return found->get();
}

void BrainManager::ActivateBrain(BasicBrain& inBrain)
{
	if (BrainHolder* holder = Find(inBrain, "activate"))
	{
		holder->m_IsActive = true;
		holder->m_Tree->OnCreate();
		holder->m_Tree->OnActivate();
	}
}

void BrainManager::DeactivateBrain(BasicBrain& inBrain)
{
	if (BrainHolder* holder = Find(inBrain, "deactivate"))
	{
		holder->m_IsActive = false;
		if (holder->m_BeforeTickAction)
		{
			holder->m_BeforeTickAction();
		}
		holder->m_Tree->OnDeactivate();
		holder->m_Tree->OnDestroy();
	}
}

void BrainManager::DestroyBrain(BasicBrain& inBrain)
{
	if (BrainHolder* holder = Find(inBrain, "destroy"))
	{
		m_IsBrainListDirty = true;
		if (holder->m_IsActive)
		{
			holder->m_Tree->OnDeactivate();
			holder->m_Tree->OnDestroy();
		}
		std::erase_if(m_BrainList, [&](const auto& inHolder) { return inHolder.get() == holder; });
	}
}

void BrainManager::ReleaseAll()
{
	while (!m_BrainList.empty())
	{
		const BrainHolder& holder = *m_BrainList.back();
		if (holder.m_IsActive)
		{
			holder.m_Tree->OnDeactivate();
			holder.m_Tree->OnDestroy();
		}
		m_BrainList.pop_back();
	}
}

std::vector<BasicBrain*> BrainManager::GetBrainList() const
{
	std::vector<BasicBrain*> brains;
	for (const std::unique_ptr<BrainHolder>& holder : m_BrainList)
	{
		brains.push_back(holder->m_ClientBrain.get());
	}
	return brains;
}

std::string BrainManager::DecisionsOf(const BasicBrain& inBrain)
{
	std::string text;
	if (const BrainHolder* holder = Find(inBrain, "describe"))
	{
		holder->m_Tree->AppendDecisions(text);
	}
	return text;
}

engine::Task BrainManager::TickAllBrains(float inBrainDeltaTime)
{
	if (!m_IsAiEnabled)
	{
		co_return;
	}
	m_IsBrainListDirty = false;
	// The list may grow meanwhile. If it shrinks, the indices change, so this pass ends early.
	for (std::size_t i = 0; i < m_BrainList.size() && !m_IsBrainListDirty; ++i)
	{
		if (m_BrainList[i]->m_IsActive)
		{
			Tick(*m_BrainList[i], inBrainDeltaTime);
			co_await engine::NextFrame();
		}
	}
}

void BrainManager::Tick(BrainHolder& ioHolder, float inBrainDeltaTime)
{
	try
	{
		if (ioHolder.m_BeforeTickAction)
		{
			ioHolder.m_BeforeTickAction();
		}
		ioHolder.m_Tree->OnTick(inBrainDeltaTime);
	}
	catch (const std::exception& error)
	{
		engine::Log::Exception("Brain " + ioHolder.m_ClientBrain->GetID().ToString(), error);
	}
}
