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

// Position and size of an action's on-screen control.
class TouchControlDescriptor
{
public:
	using TouchControlDelegate = engine::Callback<void(const TouchControlDescriptor&)>;

	// Screens with a higher pixel density count as small.
	static constexpr int SmallDpi = 326;

	engine::Event<const TouchControlDescriptor&> OnChange;

	TouchControlDescriptor(ActionControlType inType, std::string inLocalizedId, std::string inSpriteId,
	                       bool inIsHiddenFromConfig = false);
	// Copies neither the listeners nor the hidden flag, for the layout editor.
	TouchControlDescriptor(const TouchControlDescriptor& inCopy);
	TouchControlDescriptor& operator=(const TouchControlDescriptor&) = delete;

	ActionControlType Type() const { return m_Type; }
	const std::string& LocalizedName() const { return m_LocalizedName; }
	// Hidden controls keep the position from their screen.
	bool IsHiddenFromConfig() const { return m_HiddenFromConfig; }

	// As fractions of the canvas, from its lower left corner.
	engine::Vector2 Position() const { return m_Position; }
	void SetPosition(engine::Vector2 inPosition);
	// Length of a side as a fraction of the canvas's height. Smaller on a big screen than stored.
	float Size() const;
	void SetSize(float inSize);
	const std::string& SpriteId() const { return m_SpriteId; }

	void CopyValues(const TouchControlDescriptor& inCopy);
	static bool IsBigScreen();

	// Raises `OnChange`. Exceptions thrown by listeners are logged.
	void FireValueChanged() const;

	void LoadSettings(const DataParsing::DataNode& inNode);
	void SaveSettings(DataParsing::DataNode& outParent) const;

	// --- Not called yet ---
	void SetSpriteId(std::string inSpriteId);

private:
	std::string m_LocalizedName;
	ActionControlType m_Type;
	bool m_HiddenFromConfig = false;
	engine::Vector2 m_Position{0.5f, 0.2f};
	float m_Size = 0.1f;
	std::string m_SpriteId;
};

} // namespace Settings
