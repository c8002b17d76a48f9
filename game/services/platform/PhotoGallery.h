#pragma once

#include <string>

// The player's own pictures folder, which stands in for a phone's gallery and for its share sheet.
class PhotoGallery {
public:
    // Puts a copy there, once for each photo. False, with the reason in the log, when it could not.
    static bool AddImage(const std::string& imageFile);
    // Does that too, and opens the folder, for the player to drag the photo wherever it shall go.
    static bool Share(const std::string& imageFile);
};
