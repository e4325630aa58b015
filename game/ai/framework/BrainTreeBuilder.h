#pragma once

#include "engine/core/XmlElement.h"
#include "game/ai/framework/BrainTree.h"
#include "game/ai/framework/FactoryDefs.h"
#include "game/defs/characters/EnemyType.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace engine
{
template <class Record>
class RecordDescription;
} // namespace engine

// The text of a brain definition, and where it stands.
struct BrainText
{
	std::string Text;
	std::string File;

	static std::shared_ptr<BrainText> LoadResource(const std::string& inPath);
};

// Turns brain definitions into trees of nodes. A definition is XML: a `Behavior` may hold `Desire` elements, each of
// which holds the one `Behavior` that it stands in front of. "$$Brains/Fight$$" anywhere in it stands for the whole
// text of that resource.
class BrainTreeBuilder
{
public:
	struct BrainPair
	{
		GameDefs::EnemyType m_Type{};
		std::shared_ptr<BrainText> m_TextAsset;

		static void Describe(engine::RecordDescription<BrainPair>& outRecord);
	};

	// Reads all definitions, each kind once a process.
	explicit BrainTreeBuilder(const std::vector<BrainPair>& inBrainDefs);

	// None when no definition is for that kind.
	std::unique_ptr<BrainTree::Behavior> CreateBrainTree(GameDefs::EnemyType inType, BaseMemory& inMemory) const;

	// A name can stand for one desire and for one behaviour.
	void RegisterCustomDesire(const std::string& inType, FactoryDefs::CreateDesireDelegate inCreateFunction);
	void RegisterCustomBehavior(const std::string& inType, FactoryDefs::CreateBehaviorDelegate inCreateFunction);

private:
	std::unique_ptr<BrainTree::Behavior> CreateBehavior(const engine::XmlElement& inElement,
	                                                    BaseMemory& inMemory) const;
	std::unique_ptr<BrainTree::Desire> CreateDesire(const engine::XmlElement& inElement, BaseMemory& inMemory) const;

	std::vector<GameDefs::EnemyType> m_Types;
	std::map<std::string, FactoryDefs::CreateDesireDelegate> m_Desires;
	std::map<std::string, FactoryDefs::CreateBehaviorDelegate> m_Behaviors;
};
