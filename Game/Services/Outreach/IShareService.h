/*
 * Hands a picture, a room invitation or plain text out of the game; the methods return nothing, so
 * a caller cannot learn from them whether the share succeeded.
 */
#pragma once

#include <string>

namespace quenrel {

class IShareService {
public:
    virtual ~IShareService() = default;
    virtual void ShareGeneratedImage(const std::string& filePath) = 0;
    virtual void ShareRoomInvite(const std::string& deepLink, const std::string& roomName, const std::string& password,
                                 const std::string& drawingTitleOrId) = 0;
    virtual void ShareText(const std::string& subject, const std::string& text, const std::string& url,
                           const std::string& filePath) = 0;
};

}  // namespace quenrel
