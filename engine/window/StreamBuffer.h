#pragma once

#include "engine/window/GlObject.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <vector>

namespace engine
{

// A buffer that is filled anew for every frame. It only grows: for each new size the driver would need new memory,
// which costs more than the data.
class StreamBuffer
{
public:
	GLuint Name() const { return m_Buffer.Name(); }

	// It stays bound to the target.
	template <class T>
	void Fill(GLenum inTarget, const std::vector<T>& inData)
	{
		Fill(inTarget, inData.data(), inData.size() * sizeof(T));
	}
	void Fill(GLenum inTarget, const void* inData, std::size_t inBytes)
	{
		glBindBuffer(inTarget, m_Buffer.Name());
		if (inBytes > m_Bytes)
		{
			m_Bytes = std::max(inBytes, m_Bytes * 2);
			glBufferData(inTarget, static_cast<GLsizeiptr>(m_Bytes), nullptr, GL_STREAM_DRAW);
		}
		if (inBytes == 0)
		{
			return;
		}
		// The card may still read what was there before; then the driver finds another place.
		void* const place = glMapBufferRange(inTarget, 0, static_cast<GLsizeiptr>(inBytes),
		                                     GL_MAP_WRITE_BIT | GL_MAP_INVALIDATE_BUFFER_BIT);
		if (place != nullptr)
		{
			std::memcpy(place, inData, inBytes);
			glUnmapBuffer(inTarget);
		}
	}

private:
	GlBuffer m_Buffer;
	std::size_t m_Bytes = 0;
};

} // namespace engine
