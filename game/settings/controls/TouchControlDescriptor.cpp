/*
 * Keeps the layout of one on-screen control and tells listeners about changes. The stored size is
 * the one for small screens: `Size` and `SetSize` convert it on big screens, while copying,
 * loading and saving use it unconverted.
 */
#include "game/settings/controls/TouchControlDescriptor.h"

#include "game/core/data/DataNode.h"

#include "engine/core/Device.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"

namespace Settings
{

namespace
{

// A stored size of 0.1 reads as 0.08 on a big screen, and setting 0.08 there stores 0.1 again.
constexpr float BIG_SCREEN_FACTOR = 0.8f;

} // namespace

TouchControlDescriptor::TouchControlDescriptor(ActionControlType inType, std::string inLocalizedId,
                                               std::string inSpriteId, bool inIsHiddenFromConfig)
    : m_LocalizedName(std::move(inLocalizedId)), m_Type(inType), m_HiddenFromConfig(inIsHiddenFromConfig),
      m_SpriteId(std::move(inSpriteId))
{
}

TouchControlDescriptor::TouchControlDescriptor(const TouchControlDescriptor& inCopy)
    : m_LocalizedName(inCopy.m_LocalizedName), m_Type(inCopy.m_Type)
{
	CopyValues(inCopy);
}

void TouchControlDescriptor::CopyValues(const TouchControlDescriptor& inCopy)
{
	m_Position = inCopy.m_Position;
	m_Size = inCopy.m_Size;
	m_SpriteId = inCopy.m_SpriteId;
	FireValueChanged();
}

void TouchControlDescriptor::SetPosition(engine::Vector2 inPosition)
{
	m_Position = inPosition;
	FireValueChanged();
}

float TouchControlDescriptor::Size() const
{
	return IsBigScreen() ? m_Size * BIG_SCREEN_FACTOR : m_Size;
}

void TouchControlDescriptor::SetSize(float inSize)
{
	m_Size = IsBigScreen() ? inSize / BIG_SCREEN_FACTOR : inSize;
	FireValueChanged();
}

void TouchControlDescriptor::SetSpriteId(std::string inSpriteId)
{
	m_SpriteId = std::move(inSpriteId);
	FireValueChanged();
}

bool TouchControlDescriptor::IsBigScreen()
{
	const engine::DeviceFacts& device = engine::Device::Facts();
	constexpr int SMALL_WIDTH = 1400;
	// At exactly 326 dots per inch the width decides: 1400 pixels are still small, 1401 are big.
	// Below that density the width doesn't matter.
	return device.DotsPerInch < SmallDpi || (device.DotsPerInch == SmallDpi && device.ScreenWidth > SMALL_WIDTH);
}

void TouchControlDescriptor::FireValueChanged() const
{
	try
	{
		OnChange.Raise(*this);
	}
	catch (const std::exception& error)
	{
		engine::Log::Error("TOUCH DESCRIPTOR ON CHANGE CRASH");
		engine::LogListenerError(error);
	}
}

void TouchControlDescriptor::LoadSettings(const DataParsing::DataNode& inNode)
{
	// The current values are the fallback, so a missing field keeps the present layout.
	m_Position = inNode.FindVector2DValue("m_Position", m_Position);
	m_Size = inNode.FindFloatValue("m_Size", m_Size);
	FireValueChanged();
}

void TouchControlDescriptor::SaveSettings(DataParsing::DataNode& outParent) const
{
	DataParsing::DataNode& node = outParent.AddNode(std::string(engine::EnumName(m_Type)));
	node.AddVector2D("m_Position", m_Position);
	// Not `Size()`: on a big screen each round of saving and loading would then shrink the
	// control, from 0.1 to 0.08 to 0.064.
	node.AddFloat("m_Size", m_Size);
}

} // namespace Settings
