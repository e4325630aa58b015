#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <string>

namespace engine
{
class Label;
}

class LocalizedText;

// A row of the profile's statistics.
class PlayerProfileStat final : public engine::Component
{
public:
	enum class StatValueKind
	{
		Raw = 0,
		Percents = 1,
		Time = 2, // seconds
		Text = 3,
		Multiplier = 4
	};

	// inColor and inAsSideKey name the side that the value is about. An empty key hides it.
	void SetStat(const std::string& inNameKey, float inValue, StatValueKind inKind, const engine::Color& inColor,
	             const std::string& inAsSideKey);
	void SetStat(const std::string& inNameKey, const std::string& inValue, StatValueKind inKind);

	// For example "1.5 h" or "2 m 30 s".
	static std::string FormatTime(float inSeconds);

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<LocalizedText> m_StatNameLocalizedText;
	engine::Ref<engine::Label> m_StatAmountText;
	engine::Ref<engine::Label> m_AsSideText;
	engine::Ref<LocalizedText> m_AsSideLocalizedText;
};
