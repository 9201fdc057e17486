#pragma once

// All simple controls.
#include "runtime/window/checkbox.h"
#include "runtime/window/commandbutton.h"
#include "runtime/window/dropdownlistbox.h"
#include "runtime/window/editmask.h"
#include "runtime/window/groupbox.h"
#include "runtime/window/line.h"
#include "runtime/window/picture.h"
#include "runtime/window/picturebutton.h"
#include "runtime/window/radiobutton.h"
#include "runtime/window/singlelineedit.h"
#include "runtime/window/spinner.h"
#include "runtime/window/statictext.h"
#include "runtime/window/treeview.h"
