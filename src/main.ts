import './app/polyfills'
import './styles/base.css'
import 'virtual:kit.css'
import './styles/look.css'
import { startApp } from './app/startApp'

startApp()
