#pragma once

#include <memory>

namespace engine
{

// What the drawing device keeps for a texture, mesh or material. A copy of its owner starts without.
class DeviceSlot
{
public:
	DeviceSlot() = default;
	DeviceSlot(const DeviceSlot&) {}
	DeviceSlot& operator=(const DeviceSlot&) { return *this; }

	template <class T>
	T* Get() const
	{
		return static_cast<T*>(m_Data.get());
	}
	template <class T>
	T& Make()
	{
		auto made = std::make_shared<T>();
		m_Data = made;
		return *made;
	}

private:
	std::shared_ptr<void> m_Data;
};

} // namespace engine
