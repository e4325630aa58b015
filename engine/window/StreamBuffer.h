#pragma once

#include "engine/window/GlObject.h"

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <vector>

namespace engine
{

// A GPU buffer that is refilled in every frame. It only grows: the driver would allocate new memory for each new size,
// which costs more than the data.
class StreamBuffer
{
public:
	GLuint Name() const { return m_Buffer.Name(); }

	// The buffer stays bound to the target.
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
		// Buffer orphaning: if the GPU still reads the old data, the driver provides new memory.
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
