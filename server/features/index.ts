// Every feature's part of the server registers its answers when it is loaded.
import './account'
import './chat'
import './consultation'
import './dictionaries'
import './doctors'
import './messages'
import './prescription'
import './signin'
