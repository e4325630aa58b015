#pragma once

#include <memory>

namespace engine
{

// The GPU or audio data of an asset. Not copied with it.
class DeviceResource
{
public:
	DeviceResource() = default;
	DeviceResource(const DeviceResource&) {}
	DeviceResource& operator=(const DeviceResource&) { return *this; }

	template <class T>
	T* Get() const
	{
		return static_cast<T*>(m_Data.get());
	}
	// The data lives on while the caller holds it.
	template <class T>
	std::shared_ptr<T> Share() const
	{
		return std::static_pointer_cast<T>(m_Data);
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
