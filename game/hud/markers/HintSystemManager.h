#pragma once

#include "game/core/scene/ComponentSingleton.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{
class Image;
class Label;
struct TextResource;
} // namespace engine

namespace HintSystem
{

// Shows hints while the player waits for a match, one after the other. Besides those for everybody, which have their
// texts by keys, its list has some for each side: lines such as "Heister|picture#text#picture#text#picture#text".
class HintSystemManager final : public Singletons::ComponentSingleton<HintSystemManager>
{
public:
	enum class HintType : int
	{
		Common = 0,
		Heister = 1,
		Enforcer = 2
	};

	// From the first one on, also when they are on the screen already.
	void StartShowingHints();
	void StopShowingHints();
	// The hints for the sides instead, in pairs.
	void StartShowingPersonalHints();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

private:
	static constexpr std::size_t PARTS = 3;

	struct HintHolder
	{
		HintType m_HintType;
		std::string m_Caption;
		std::array<std::string, PARTS> m_Sprites;
		std::array<std::string, PARTS> m_Strings;
	};

	// False when the rest of the list is not to be trusted.
	bool AddHint(const std::string& inLine);
	void AddHintPerson(HintType inType, std::string_view inText);

	engine::Task HandleCommonHints(int inTaskID);
	engine::Task HandlePersonalHints(int inTaskID);
	static void SwitchHintItems(HintType inType);
	// Of the texts, none of which comes again before all others.
	static int Index(std::vector<int>& ioUsed, int inCount);
	const HintHolder& GetHint();
	void ShowPersonalHint(const HintHolder& inHint);

	std::shared_ptr<engine::TextResource> m_HintList;
	engine::Ref<engine::Label> m_CommonText;
	engine::Ref<engine::Label> m_Caption;
	std::vector<engine::Ref<engine::Label>> m_Texts;
	std::vector<engine::Ref<engine::Image>> m_Images;

	std::vector<HintHolder> m_PersonalHints;
	std::vector<std::string> m_CommonHints; // all lines that were understood
	int m_TaskID = 0;                       // of the hints that run; older ones end
	int m_LastIndex = -1;                   // of the first hint of a pair; -1 once both were shown
};

} // namespace HintSystem
