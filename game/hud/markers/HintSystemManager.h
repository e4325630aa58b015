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

// Shows hints while the player waits for a match, one after the other. The common hints come from text keys. Those for
// each side come from m_HintList, in lines such as "Heister|picture#text#picture#text#picture#text".
class HintSystemManager final : public Singletons::ComponentSingleton<HintSystemManager>
{
public:
	enum class HintType : int
	{
		Common = 0,
		Heister = 1,
		Enforcer = 2
	};

	// Shows the common hints in random order. Starts again if hints are already shown.
	void StartShowingHints();
	void StopShowingHints();

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

	// --- Not called yet ---
	// Shows the hints for the sides instead, in pairs of consecutive lines.
	void StartShowingPersonalHints();

private:
	static constexpr std::size_t PARTS = 3;

	struct HintHolder
	{
		HintType m_HintType;
		std::string m_Caption;
		std::array<std::string, PARTS> m_Sprites;
		std::array<std::string, PARTS> m_Strings;
	};

	// Returns false if the type is unknown. The rest of the list is ignored then.
	bool AddHint(const std::string& inLine);
	void AddHintPerson(HintType inType, std::string_view inText);

	engine::Task HandleCommonHints(int inTaskID);
	engine::Task HandlePersonalHints(int inTaskID);
	static void SwitchHintItems(HintType inType);
	// Returns the index of a random text. No text is repeated before all others were shown.
	static int Index(std::vector<int>& ioUsed, int inCount);
	const HintHolder& GetHint();
	void ShowPersonalHint(const HintHolder& inHint);

	std::shared_ptr<engine::TextResource> m_HintList;
	engine::Ref<engine::Label> m_CommonText;
	engine::Ref<engine::Label> m_Caption;
	std::vector<engine::Ref<engine::Label>> m_Texts;
	std::vector<engine::Ref<engine::Image>> m_Images;

	std::vector<HintHolder> m_PersonalHints;
	std::vector<std::string> m_CommonHints; // all lines with a valid type; never read
	int m_TaskID = 0;                       // identifies the current hints; older tasks end
	int m_LastIndex = -1;                   // first hint of a pair; -1 after the second
};

} // namespace HintSystem
