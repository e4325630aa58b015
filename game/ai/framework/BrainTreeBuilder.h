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

// Text of a brain definition and the name of its file.
struct BrainText
{
	std::string Text;
	std::string File;

	static std::shared_ptr<BrainText> LoadResource(const std::string& inPath);
};

// Builds behaviour trees from brain definitions. These are XML: a `Behavior` may contain `Desire` elements, each of
// which contains the one `Behavior` that it controls. "$$Brains/Fight$$" includes the whole text of that resource.
class BrainTreeBuilder
{
public:
	struct BrainPair
	{
		GameDefs::EnemyType m_Type{};
		std::shared_ptr<BrainText> m_TextAsset;

		static void Describe(engine::RecordDescription<BrainPair>& outRecord);
	};

	// Parses all definitions, each type once per process.
	explicit BrainTreeBuilder(const std::vector<BrainPair>& inBrainDefs);

	// Returns nullptr if there is no definition for that type.
	std::unique_ptr<BrainTree::Behavior> CreateBrainTree(GameDefs::EnemyType inType, BaseMemory& inMemory) const;

	// A desire and a behaviour may share a name.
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
