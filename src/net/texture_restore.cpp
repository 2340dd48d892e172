#include "net/texture_restore.h"
