#pragma once

#include "game/settings/controls/ActionControlType.h"

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"

#include <string>

namespace DataParsing
{
class DataNode;
}

namespace Settings
{

// Where the on-screen control of an action stands, and how large it is.
class TouchControlDescriptor
{
public:
	using TouchControlDelegate = engine::Callback<void(const TouchControlDescriptor&)>;

	// Screens with finer dots are small ones.
	static constexpr int SmallDpi = 326;

	engine::Event<const TouchControlDescriptor&> OnChange;

	TouchControlDescriptor(ActionControlType inType, std::string inLocalizedId, std::string inSpriteId,
	                       bool inIsHiddenFromConfig = false);
	// Without the listeners, and never hidden: the layout editor works on such copies.
	TouchControlDescriptor(const TouchControlDescriptor& inCopy);
	TouchControlDescriptor& operator=(const TouchControlDescriptor&) = delete;

	ActionControlType Type() const { return m_Type; }
	const std::string& LocalizedName() const { return m_LocalizedName; }
	// Hidden ones keep the place that their screen gives them.
	bool IsHiddenFromConfig() const { return m_HiddenFromConfig; }

	// In parts of the canvas, from its lower left corner.
	engine::Vector2 Position() const { return m_Position; }
	void SetPosition(engine::Vector2 inPosition);
	// Of a side, in parts of the canvas' height. Smaller on a big screen than stored.
	float Size() const;
	void SetSize(float inSize);
	const std::string& SpriteId() const { return m_SpriteId; }
	void SetSpriteId(std::string inSpriteId);

	void CopyValues(const TouchControlDescriptor& inCopy);
	static bool IsBigScreen();

	// Raises `OnChange`. What a listener throws is logged.
	void FireValueChanged() const;

	void LoadSettings(const DataParsing::DataNode& inNode);
	void SaveSettings(DataParsing::DataNode& outParent) const;

private:
	std::string m_LocalizedName;
	ActionControlType m_Type;
	bool m_HiddenFromConfig = false;
	engine::Vector2 m_Position{0.5f, 0.2f};
	float m_Size = 0.1f;
	std::string m_SpriteId;
};

} // namespace Settings
