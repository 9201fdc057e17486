#pragma once

#include "runtime/window/messagebox.h"

#include <functional>

class QMenu;
class Window;

// Where the program would wait for a person, a test answers instead. Empty in ordinary use.
namespace Hooks {
inline std::function<long(const QString& caption, const QString& text, Icon, Buttons, int defaultButton)> messageBox;
inline std::function<void(const QString& what)> mistake; // in a script, which users only notice as a fault
inline std::function<void(long times)> beep;
inline std::function<void(Window&)> modalOpened;                // its events run; the window waits for the user
inline std::function<QString(const QString& title)> fileDialog; // the path, "" cancels
inline std::function<bool(std::vector<Any>&)> arguments;        // asked before a Retrieve; false cancels
inline std::function<void()> drag;                              // something is dragged; drops it somewhere
inline std::function<void(QMenu&)> menu;                        // a pop-up menu is open; chooses from it
inline std::function<void(const QString& url)> openFile;        // another program shows a document
inline std::function<QString()> printFolder;                    // for PDF files, which take the printer's place
inline std::function<void(const QString& text)> pagePrinted;    // the texts on it
} // namespace Hooks
